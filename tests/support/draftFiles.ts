/** To be run in a page: how many files its database keeps for the memo that is being written. */
export const countDraftFiles = () =>
  new Promise<number>((resolve) => {
    const opening = indexedDB.open('kovra')
    opening.onsuccess = () => {
      const { result: database } = opening
      const reading = database.transaction('drafts').objectStore('drafts').get('draft:new')
      reading.onsuccess = () => resolve(reading.result?.files.length ?? 0)
      database.close()
    }
  })

/**
 * Holds what must not get lost until somebody can take it: links that arrive while the main page still
 * starts, for instance. Each item reaches the consumer or waits, in the order of arrival.
 */
export class UntilReady<Item> {
  private readonly waiting: Item[] = []
  private consumer: ((item: Item) => void) | null = null

  get isReady(): boolean {
    return this.consumer !== null
  }

  deliver(item: Item): void {
    if (this.consumer) this.consumer(item)
    else this.waiting.push(item)
  }

  setConsumer(consumer: (item: Item) => void): void {
    this.consumer = consumer
    for (const item of this.waiting.splice(0)) consumer(item)
  }

  clearConsumer(): void {
    this.consumer = null
  }
}

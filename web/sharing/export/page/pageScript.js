// Runs in the exported page, in whatever browser opens it years from now.
const filters = document.querySelector('body > header .filters')
const [monthSelect, tagSelect] = filters.querySelectorAll('select')

/**
 * Tags are stored as JSON in an attribute. A missing or unreadable one throws inside the try and
 * counts as no tags.
 */
function tagsOf(memo) {
  try {
    return Array.from(JSON.parse(memo.dataset.tags))
  } catch {
    return []
  }
}

/**
 * The month is sought in the text of the time, the first child: "2024-03" is found in "2024-03-05
 * 08:09:10". An empty month is part of any text and so hides nothing; an empty tag needs its own
 * test.
 */
function applyFilters() {
  const [month, tag] = [monthSelect.value, tagSelect.value]
  for (const memo of document.querySelectorAll('.memo'))
    memo.hidden =
      !memo.firstElementChild.textContent.includes(month) || (!!tag && !tagsOf(memo).includes(tag))
}

function make(name, className, text = '') {
  return Object.assign(document.createElement(name), { className, textContent: text })
}

/**
 * The excepted box keeps its state. A click on a box bubbles up to the document, whose listener
 * would otherwise close the list just opened.
 */
function closeLists(except) {
  for (const box of filters.querySelectorAll('.select-box')) if (box !== except) box.ariaExpanded = 'false'
}

/**
 * The hidden select goes on holding the choice, which the filters read; the box and list only
 * mirror it.
 */
function drawDropDown(select) {
  const box = Object.assign(make('div', 'select-box'), { role: 'combobox', tabIndex: 0 })
  const list = Object.assign(make('div', 'select-list'), { role: 'listbox' })
  box.ariaLabel = select.ariaLabel
  for (const { text } of select.options)
    list.append(Object.assign(make('div', 'select-entry', text), { role: 'option' }))

  // An index without an entry is ignored: -1 from Up on the first entry or a click between
  // entries, or one past the end.
  function choose(index) {
    if (!list.children[index]) return
    list.children[select.selectedIndex].ariaSelected = 'false'
    list.children[index].ariaSelected = 'true'
    select.selectedIndex = index
    box.textContent = select.options[index].text
  }
  function toggle() {
    closeLists(box)
    box.ariaExpanded = String(box.ariaExpanded !== 'true')
  }

  box.addEventListener('click', toggle)
  box.addEventListener('keydown', (event) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    // Other keys return before preventDefault, so that Tab still moves the focus.
    if (step) choose(select.selectedIndex + step)
    else if (event.key === 'Enter' || event.key === ' ') toggle()
    else return closeLists()
    list.children[select.selectedIndex].scrollIntoView({ block: 'nearest' })
    event.preventDefault()
  })
  list.addEventListener('click', ({ target }) => choose([...list.children].indexOf(target)))

  const frame = make('div', 'select')
  // The frame must take the select's place before the select moves into it.
  select.replaceWith(frame)
  frame.append(select, box, list)
  select.hidden = true
  choose(select.selectedIndex)
}

for (const select of [monthSelect, tagSelect]) drawDropDown(select)
closeLists()
document.addEventListener('click', ({ target }) => closeLists(target))
filters.querySelector('button').addEventListener('click', applyFilters)
filters.style.display = 'flex'

// Pictures proper carry no data-kind and stay. The others become a player or a download link,
// whose text is the decoded path: "f/50%25.pdf" reads "f/50%.pdf".
for (const picture of document.querySelectorAll('.files > img[data-kind]')) {
  const src = picture.getAttribute('src')
  picture.replaceWith(
    picture.dataset.kind === 'video'
      ? Object.assign(make('video', ''), { controls: true, preload: 'none', src })
      : Object.assign(make('a', 'file', decodeURIComponent(src)), { href: src, download: '' }),
  )
}

const memos = new Map(Array.from(document.querySelectorAll('.memo'), (memo) => [memo.dataset.slug, memo]))

/**
 * A memo on this page comes first, then a web address, then mailto. Anything else is returned as
 * the string it was. A memo gets its id only once something links to it.
 */
function linkTo(address, slug, webAddress) {
  const memo = memos.get(slug)
  if (memo) {
    memo.id = `memo-${slug}`
    const title = memo.querySelector('.content').textContent.slice(0, 100)
    const link = Object.assign(make('a', 'to-memo', address), { href: `#${memo.id}`, title })
    // It may be filtered out.
    link.addEventListener('click', () => (memo.hidden = false))
    return link
  }
  const href = webAddress?.replace(/^www\./i, 'https://$&') ?? (/^mailto:/i.test(address) && address)
  return href ? Object.assign(make('a', '', address), { href }) : address
}

/**
 * Strings given to replaceWith become text nodes, so no markup in them comes alive. Without a
 * match, end stays 0 and the node is left alone.
 */
function linkAddresses(text, addresses) {
  const parts = []
  let end = 0
  for (const { 0: address, 1: slug, 2: webAddress, index } of text.data.matchAll(addresses)) {
    parts.push(text.data.slice(end, index), linkTo(address, slug, webAddress))
    end = index + address.length
  }
  if (end) text.replaceWith(...parts, text.data.slice(end))
}

// What is stored stays text, so that an import gets it back as it was written.
const addresses = new RegExp(ADDRESS, 'g')
for (const content of document.querySelectorAll('.content')) {
  if (!/:|www\./i.test(content.textContent)) continue
  const walker = document.createTreeWalker(content, NodeFilter.SHOW_TEXT)
  const texts = []
  // The nodes are gathered first, since replacing the current one would make the walker lose its
  // place. Text inside a link is left out, or links would nest.
  while (walker.nextNode()) if (!walker.currentNode.parentElement.closest('a')) texts.push(walker.currentNode)
  for (const text of texts) linkAddresses(text, addresses)
}

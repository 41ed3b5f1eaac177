// Runs in the exported page, in whatever browser opens it years from now.
const filters = document.querySelector('body > header .filters')
const [monthSelect, tagSelect] = filters.querySelectorAll('select')

function tagsOf(memo) {
  try {
    return Array.from(JSON.parse(memo.dataset.tags))
  } catch {
    return []
  }
}

function applyFilters() {
  const [month, tag] = [monthSelect.value, tagSelect.value]
  for (const memo of document.querySelectorAll('.memo'))
    memo.hidden =
      !memo.firstElementChild.textContent.includes(month) || (!!tag && !tagsOf(memo).includes(tag))
}

function make(name, className, text = '') {
  return Object.assign(document.createElement(name), { className, textContent: text })
}

function closeLists(except) {
  for (const box of filters.querySelectorAll('.select-box')) if (box !== except) box.ariaExpanded = 'false'
}

function drawDropDown(select) {
  const box = Object.assign(make('div', 'select-box'), { role: 'combobox', tabIndex: 0 })
  const list = Object.assign(make('div', 'select-list'), { role: 'listbox' })
  box.ariaLabel = select.ariaLabel
  for (const { text } of select.options)
    list.append(Object.assign(make('div', 'select-entry', text), { role: 'option' }))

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
    if (step) choose(select.selectedIndex + step)
    else if (event.key === 'Enter' || event.key === ' ') toggle()
    else return closeLists()
    list.children[select.selectedIndex].scrollIntoView({ block: 'nearest' })
    event.preventDefault()
  })
  list.addEventListener('click', ({ target }) => choose([...list.children].indexOf(target)))

  const frame = make('div', 'select')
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

for (const picture of document.querySelectorAll('.files > img[data-kind]')) {
  const src = picture.getAttribute('src')
  picture.replaceWith(
    picture.dataset.kind === 'video'
      ? Object.assign(make('video', ''), { controls: true, preload: 'none', src })
      : Object.assign(make('a', 'file', decodeURIComponent(src)), { href: src, download: '' }),
  )
}

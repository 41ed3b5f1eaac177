// Asks for the page's texts, and for the files of the home page, while the entry script still loads. The build
// names them. Asking in vain only costs a little time: the router decides what is shown.
;(function () {
  var named = document.currentScript.dataset
  var me = localStorage.getItem('me')
  var spoken = /"language":"(en|zh[-_]TW)/.exec(me)
  var language = spoken ? spoken[1].replace('_', '-') : 'zh'
  named.texts.split(' ').forEach(function (pair) {
    if (pair.split('=')[0] === language) askFor(pair.split('=')[1])
  })
  if (me && /^(#\/?(mine)?([?/].*)?)?$/.test(location.hash)) named.files.split(' ').forEach(askFor)

  function askFor(file) {
    var link = document.createElement('link')
    var isStyle = /\.css$/.test(file)
    link.rel = isStyle ? 'preload' : 'modulepreload'
    if (isStyle) link.as = 'style'
    link.crossOrigin = ''
    link.href = '/' + file
    document.head.appendChild(link)
  }
})()

// Asks for the files of the home page while the entry script still loads. The build names them. Asking in vain
// only costs a little time: the router decides what is shown.
;(function () {
  if (!localStorage.getItem('me') || !/^(#\/?(mine)?([?/].*)?)?$/.test(location.hash)) return
  var files = document.currentScript.dataset.files
  files.split(' ').forEach(function (file) {
    var link = document.createElement('link')
    var isStyle = /\.css$/.test(file)
    link.rel = isStyle ? 'preload' : 'modulepreload'
    if (isStyle) link.as = 'style'
    link.crossOrigin = ''
    link.href = '/' + file
    document.head.appendChild(link)
  })
})()

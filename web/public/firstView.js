// Asks for the files of the view that the page will show first, while its entry script still loads. The build
// names them. Asking for the wrong ones only costs a little time: the router decides what is shown.
;(function () {
  if (!/^(#\/?(mine|login)?([?/].*)?)?$/.test(location.hash)) return
  var files = document.currentScript.dataset
  var wanted = localStorage.getItem('me') ? files.user : files.visitor
  wanted.split(' ').forEach(function (file) {
    var link = document.createElement('link')
    var isStyle = /\.css$/.test(file)
    link.rel = isStyle ? 'preload' : 'modulepreload'
    if (isStyle) link.as = 'style'
    link.crossOrigin = ''
    link.href = '/' + file
    document.head.appendChild(link)
  })
})()

import '@girs/gjs'
import '@girs/gjs/dom'
import '@girs/gtk-3.0'
import '@girs/webkit2-4.1'

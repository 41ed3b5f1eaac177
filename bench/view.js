// A window with the client's own web view: `gjs -m view.js ADDRESS FOLDER`.
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'

const [address, folder] = ARGV
Gtk.init(null)
const storage = new WebKit2.WebsiteDataManager({
  base_data_directory: `${folder}/data`,
  base_cache_directory: `${folder}/cache`,
})
const view = new WebKit2.WebView({ web_context: new WebKit2.WebContext({ website_data_manager: storage }) })
const window = new Gtk.Window({ default_width: 800, default_height: 600 })
window.add(view)
window.show_all()
view.load_uri(address)
Gtk.main()

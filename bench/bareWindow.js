// The least that a native window with a page costs: `gjs -m bareWindow.js FOLDER` prints a line when it has painted, and
// ends then, unless "stay" follows.
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'

const [folder, stays] = ARGV
Gtk.init(null)
const storage = new WebKit2.WebsiteDataManager({
  base_data_directory: `${folder}/data`,
  base_cache_directory: `${folder}/cache`,
})
const content = new WebKit2.UserContentManager()
content.register_script_message_handler('painted')
content.connect('script-message-received::painted', () => {
  print('painted')
  if (!stays) Gtk.main_quit()
})
const view = new WebKit2.WebView({
  web_context: new WebKit2.WebContext({ website_data_manager: storage }),
  user_content_manager: content,
})
const window = new Gtk.Window({ default_width: 960, default_height: 800 })
window.add(view)
window.show_all()
// The second frame begins when the first is on the screen.
view.load_html(
  `<script>requestAnimationFrame(() => requestAnimationFrame(() => webkit.messageHandlers.painted.postMessage(1)))</script>`,
  null,
)
Gtk.main()

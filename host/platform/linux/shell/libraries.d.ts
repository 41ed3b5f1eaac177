/** The libraries for which no ready-made types fit, as far as we use them. */
declare module 'gi://JavaScriptCore?version=4.1' {
  namespace JavaScriptCore {
    class Context {}
    class Value {
      static new_string(context: Context, text: string): Value
      get_context(): Context
      to_string(): string
      to_json(indent: number): string
    }
  }
  export default JavaScriptCore
}

declare module 'gi://GdkX11?version=3.0' {
  import type Gdk from 'gi://Gdk?version=3.0'
  namespace GdkX11 {
    class X11Display extends Gdk.Display {
      /** When a key or button was last pressed in one of our windows. */
      get_user_time(): number
    }
    class X11Screen extends Gdk.Screen {
      /** Whether the window manager names it among what it knows. */
      supports_net_wm_hint(name: Gdk.Atom): boolean
    }
    class X11Window extends Gdk.Window {
      /** Does nothing to a window that is on all of them. */
      move_to_current_desktop(): void
      set_utf8_property(name: string, value: string | null): void
    }
    function x11_get_server_time(window: X11Window): number
  }
  export default GdkX11
}

declare module 'gi://Keybinder?version=3.0' {
  const Keybinder: {
    init(): void
    set_use_cooked_accelerators(isOn: boolean): void
    /** Answers false when another program holds the keys, or when they make no sense. */
    bind(accelerator: string, run: () => void): boolean
    unbind(accelerator: string): void
  }
  export default Keybinder
}

declare module 'gi://Dbusmenu?version=0.4' {
  import type GObject from 'gi://GObject'
  namespace Dbusmenu {
    class Menuitem extends GObject.Object {
      constructor()
      property_set(name: string, value: string): boolean
      property_set_bool(name: string, value: boolean): boolean
      property_set_int(name: string, value: number): boolean
      child_append(child: Menuitem): boolean
      child_delete(child: Menuitem): boolean
      take_children(): Menuitem[]
    }
    class Server extends GObject.Object {
      constructor(options: { dbus_object: string })
      set_root(item: Menuitem): void
    }
  }
  export default Dbusmenu
}

declare module 'gi://Notify?version=0.7' {
  import type GObject from 'gi://GObject'
  namespace Notify {
    function init(name: string): boolean
    /** Whether it has answered, and its name. */
    function get_server_info(): [boolean, string, ...string[]]
    function get_server_caps(): string[]
    class Notification extends GObject.Object {
      constructor(options: { summary: string; body: string; icon_name: string | null })
      add_action(name: string, label: string, run: () => void): void
      get_closed_reason(): number
      show(): boolean
    }
  }
  export default Notify
}

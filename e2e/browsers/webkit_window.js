#!/usr/bin/gjs -m
// The small browser that comes with the engine opens private windows for a driver, which store files in other ways. This
// one opens the kind that people have. Each test has data of its own: see XDG_DATA_HOME.
import Gtk from "gi://Gtk?version=3.0";
import WebKit from "gi://WebKit2?version=4.1";

Gtk.init(null);
const context = new WebKit.WebContext({ website_data_manager: new WebKit.WebsiteDataManager() });
context.set_automation_allowed(true);
context.connect("automation-started", (_context, session) => {
  session.connect("create-web-view", () =>
    open(new WebKit.WebView({ web_context: context, is_controlled_by_automation: true })),
  );
});

function open(view) {
  const window = new Gtk.Window();
  window.add(view);
  window.show_all();
  // What the page opens, such as one to print.
  view.connect("create", () =>
    open(new WebKit.WebView({ related_view: view, is_controlled_by_automation: true })),
  );
  view.connect("close", () => window.destroy());
  return view;
}

Gtk.main();

import react from "@vitejs/plugin-react";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";
import { blogInDevelopment } from "./scripts/blog_page.ts";
import { compressedFiles } from "./scripts/compressed_files.ts";
import { pictures } from "./scripts/pictures.ts";

// Without this the service's schema and its tests would load two copies of graphql, which refuse each other.
const resolve = { alias: [{ find: /^graphql$/, replacement: "graphql/index.js" }] };

/** The first screens and the editor run most of these scripts, whatever their people came for. */
const RUN_AT_ONCE = [
  "libraries",
  "design",
  "posts",
  "shared",
  "dragging",
  "feeds",
  "canvas",
  "making",
  "editor",
];

/** Told so, the browser compiles a script whole while it arrives, and not piece by piece on the main thread. */
const compileWhole: Plugin = {
  name: "compile scripts whole",
  // Vite still writes into the scripts before, and only the first line counts.
  generateBundle: {
    order: "post",
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== "chunk" || !(file.isEntry || RUN_AT_ONCE.includes(file.name))) continue;
        file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
      }
    },
  },
};

/** What only few people ever need, mostly for the large package behind it, comes in a script of its own. */
const RARE =
  /convert_wav_to_mp3|qr_scanner|pdf_resources|monitoring_client|pseudo_localization|date_records|strings.en/;

/**
 * What comes together is one script: left alone, every dialog, and every icon that two screens share, becomes one. A
 * group takes along all that its modules import and that no earlier one has. Imports point one way, so scripts made of
 * whole layers never need each other in a circle.
 */
const SCRIPTS = [
  // Browsers compile two scripts side by side.
  { name: "libraries", tags: ["$initial" as const], test: /node_modules/ },
  { name: "start", tags: ["$initial" as const] },
  {
    name: "design",
    test: /src.(core|strings|design)(?!.*(popup|tabs|time_picker|sortable))/,
    minShareCount: 2,
  },
  // What the journal and the editor have in common.
  {
    name: "posts",
    test: /src.(activities.(\w*requests|dialogs)|canvas.*(web_href|object_button|tool_button|geometry_utils)|console.*(exit_button|after_warning)|journal.(records|making.waiting|feeds.new_post)|lms.frame|media)/,
    minShareCount: 2,
  },
  { name: "texts", test: /src.strings.(date_formatters|en.index)/ },
  { name: "shared", test: /src.console(?!.*(_picker|select_date))/, minShareCount: 2 },
  { name: "dragging", test: /@dnd-kit/, minShareCount: 2 },
  // Buttons of the header. They must not bring all messages along, nor the plus what only feeds need.
  { name: "messaging_button", test: /src.messaging.entry.messaging_button/ },
  { name: "plus_button", test: /src.console.frame.plus_button/ },
  // What the journal takes from messaging would otherwise bring all of it, and with that nearly every other script.
  {
    name: "contacts",
    test: /src.messaging.(entry.messages_shortcut|people.people_cache|office_hours.introduction_dialog)/,
  },
  { name: "socket", test: /graphql-ws|src.core.api.graphql_socket/ },
  { name: "feeds", test: /src.journal.screens/ },
  { name: "canvas", test: /src.canvas.preview/ },
  // They ask for the post while the editor, which is much larger, is still on its way.
  { name: "making", test: /src.journal.making.pages.\w+_screen/ },
  { name: "editor", test: /creative_tools_window/ },
  // Menus, tabs and tooltips: neither the journal nor the editor waits for them.
  { name: "popups", test: /@base-ui|@floating-ui/, minShareCount: 2 },
  { name: "sign_in", test: /src.accounts.(sign_in|student_sign_in|forms|school_portals)/ },
  // The other screens and dialogs of each feature.
  { debugName: "features", name: featureOf, test: (id: string) => !RARE.test(id) },
].map((group, index, { length }) => ({ ...group, priority: length - index }));

function featureOf(id: string): string | null {
  const [, folder] = /^(?!.*node_modules).*[\\/]src[\\/](\w+)[\\/]/.exec(id) ?? [];
  return ["app", "core", "console"].includes(folder ?? "") ? "frame" : (folder ?? null);
}

export default defineConfig({
  plugins: [react(), pictures(), blogInDevelopment, compileWhole, compressedFiles()],
  build: {
    target: "es2022",
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 2000,
    // Every browser that we support does it itself.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      // Modules that some fetch when they need them, and others together with their own script, are no mistake.
      checks: { ineffectiveDynamicImport: false },
      output: {
        codeSplitting: { groups: SCRIPTS },
      },
    },
  },
  test: {
    // The rest of the processor is for the browser.
    maxWorkers: "75%",
    env: { NODE_ENV: "test", TZ: "America/New_York" },
    // On a busy machine everything takes a while. What waits longer waits for the wrong thing.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 60_000 } },
    projects: [
      {
        extends: true,
        resolve,
        test: {
          name: "unit",
          include: ["{src,service}/**/*.test.{ts,tsx}"],
          environmentOptions: { jsdom: { resources: "usable" } },
        },
      },
      {
        extends: true,
        resolve,
        test: {
          name: "browser",
          include: ["e2e/**/*.test.ts"],
          globalSetup: "e2e/setup.ts",
          isolate: false,
          // On a busy machine a journey may run out of patience. What fails three times is broken.
          retry: process.env.CI ? 2 : 0,
        },
      },
    ],
  },
});

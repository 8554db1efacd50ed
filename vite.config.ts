import react from "@vitejs/plugin-react";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";
import { blogInDevelopment } from "./scripts/blog_page.ts";
import { compressedFiles } from "./scripts/compressed_files.ts";
import { pictures } from "./scripts/pictures.ts";
import TestOrder from "./scripts/test_order.ts";
import { treeshake } from "./scripts/treeshake.ts";

// Without this the service's schema and its tests would load two copies of graphql, which refuse each other.
const resolve = { alias: [{ find: /^graphql$/, replacement: "graphql/index.js" }] };

/** The first screens and the editor run most of these scripts, whatever their people came for. */
const RUN_AT_ONCE = ["libraries", "common", "feeds", "canvas", "editor"];

/** Told so, the browser compiles a script whole while it arrives, and not piece by piece on the main thread. */
const compileWhole: Plugin = {
  name: "compile scripts whole",
  // Vite still writes into the scripts before, and only the first line counts.
  generateBundle: {
    order: "post",
    handler(_options, bundle) {
      const scripts = Object.values(bundle).filter((file) => file.type === "chunk");
      const lost = RUN_AT_ONCE.filter((name) => !scripts.some((script) => script.name === name));
      if (lost.length) this.error(`RUN_AT_ONCE names scripts that there aren't: ${lost.join(", ")}`);
      for (const script of scripts) {
        if (!script.isEntry && !RUN_AT_ONCE.includes(script.name)) continue;
        script.code = `//# allFunctionsCalledOnLoad\n${script.code}`;
      }
    },
  },
};

const named: RegExp[] = [];

/** All of these files. A file that is renamed would silently come with another script: then the build fails. */
function files(...names: RegExp[]): RegExp {
  named.push(...names);
  return anyOf(...names);
}

const anyOf = (...names: RegExp[]) => new RegExp(names.map(({ source }) => source).join("|"));

const allBut = (folders: RegExp, others: RegExp) => new RegExp(`${folders.source}(?!.*(?:${others.source}))`);

const findRenamedFiles: Plugin = {
  name: "find renamed files",
  apply: "build",
  buildEnd(error) {
    if (error) return;
    const modules = [...this.getModuleIds()];
    const lost = named.filter((name) => !modules.some((id) => name.test(id)));
    if (lost.length) this.error(`No file matches ${lost.join(", ")} any more: mend it in vite.config.ts.`);
  },
};

const SIGN_IN = files(
  /src.accounts.sign_in/,
  /src.accounts.student_sign_in/,
  /src.accounts.forms/,
  /src.accounts.school_portals/,
);

/** The sign-in, the journal with its header, and the editor. */
const FIRST_FILES = anyOf(
  SIGN_IN,
  files(
    /src.journal.screens/,
    /src.journal.making.pages.\w+_screen/,
    /creative_tools_window/,
    /src.messaging.entry/,
    /plus_button/,
  ),
);

/** These files and all that they import. Tables and calendars of other screens mustn't come along. */
const neededAtOnce = new Set<string>();

const findWhatIsNeededAtOnce: Plugin = {
  name: "find what is needed at once",
  apply: "build",
  buildEnd() {
    const follow = (id: string) => {
      if (neededAtOnce.has(id)) return;
      neededAtOnce.add(id);
      this.getModuleInfo(id)?.importedIds.forEach(follow);
    };
    [...this.getModuleIds()].filter((id) => FIRST_FILES.test(id)).forEach(follow);
  },
};

/** The editor, the texts for running a school, and what reads the notes of Kivora's own activities. */
const LATER = ["canvas", "creative_tools", "editor"];
const FILES_FOR_LATER = files(/strings.en.schools/, /markdown_notes/);

/**
 * What every page fetches ahead, but runs only when somebody needs it: it would take a quarter of the memory of a page
 * that shows posts. `fetchScriptsWhenIdle` finds it in the head. Links would tell Vite that it is on its way already, and
 * the editor would wait for one script after the other.
 */
const keepForLater: Plugin = {
  name: "keep for later",
  apply: "build",
  transformIndexHtml: {
    order: "post",
    handler(_page, { bundle = {} }) {
      const scripts = Object.values(bundle).filter((file) => file.type === "chunk");
      const lost = LATER.filter((name) => !scripts.some((script) => script.name === name));
      if (lost.length) throw new Error(`LATER names scripts that there aren't: ${lost.join(", ")}`);
      return scripts
        .filter(
          ({ name, moduleIds }) => LATER.includes(name) || moduleIds.some((id) => FILES_FOR_LATER.test(id)),
        )
        .flatMap(({ fileName, viteMetadata }) => [fileName, ...(viteMetadata?.importedCss ?? [])])
        .map((name) => ({ tag: "meta", attrs: { name: "later", content: `/${name}` } }));
    },
  },
};

/** What only few people ever need, mostly for the large package behind it, comes in a script of its own. */
const RARE = files(
  /convert_wav_to_mp3/,
  /qr_scanner/,
  /pdf_resources/,
  /sortable_pages/,
  /monitoring_client/,
  /session_replay/,
  /pseudo_localization/,
  /date_records/,
  /markdown/,
  /strings.en/,
);

/** What many screens share, but for what brings large packages along. */
const SHARED = anyOf(
  allBut(/src.(?:core|strings|design|console)/, files(/tabs/, /sortable/)),
  files(
    /src.canvas.*web_href/,
    /src.canvas.*object_button/,
    /src.canvas.*tool_button/,
    /src.canvas.*geometry_utils/,
    /src.journal.records/,
    /src.journal.making.waiting/,
    /src.journal.feeds.new_post/,
    /src.media/,
  ),
);

/**
 * What comes together is one script: left alone, every dialog, and every icon that two screens share, becomes one. A
 * group takes along all that its modules import and that no earlier one has. Imports point one way, so scripts made of
 * whole layers never need each other in a circle.
 */
const SCRIPTS = [
  // Browsers compile two scripts side by side.
  { name: "libraries", tags: ["$initial" as const], test: /node_modules/ },
  { name: "start", tags: ["$initial" as const] },
  // In one, as on a slow line each script more is another wait: browsers ask for six files at once.
  {
    // Content blockers hide scripts whose names speak of sharing.
    name: "common",
    test: (id: string) => neededAtOnce.has(id) && SHARED.test(id),
    minShareCount: 2,
  },
  { name: "texts", test: files(/src.strings.date_formatters/, /src.strings.en.index/) },
  // With the package behind menus, tabs and tooltips: neither the journal nor the editor waits for them.
  { name: "other_screens", test: anyOf(SHARED, files(/@base-ui/, /@floating-ui/)), minShareCount: 2 },
  { name: "dragging", test: files(/@dnd-kit/), minShareCount: 2 },
  // They must not bring all messages along.
  {
    name: "header_buttons",
    test: files(/src.messaging.entry.messaging_button/, /src.console.frame.plus_button/),
  },
  // What the journal takes from messaging would otherwise bring all of it, and with that nearly every other script.
  {
    name: "contacts",
    test: files(
      /src.messaging.entry.messages_shortcut/,
      /src.messaging.people.people_cache/,
      /src.accounts.office_hours.introduction_dialog/,
    ),
  },
  { name: "socket", test: files(/graphql-ws/, /src.core.api.graphql_socket/) },
  { name: "feeds", test: files(/src.journal.screens/) },
  // What screens without a canvas take from it would otherwise bring the editor along.
  {
    name: "pages",
    test: files(
      /src.canvas.*canvas_link_utils/,
      /src.canvas.*question_store/,
      /src.canvas.*fonts_of_pages/,
      /src.canvas.*fetch_canvas_fonts/,
      /src.canvas.*lazy_canvas_preview/,
    ),
  },
  { name: "canvas", test: files(/src.canvas.preview/) },
  // They ask for the post while the editor, which is much larger, is still on its way.
  { name: "making", test: files(/src.journal.making.pages.\w+_screen/) },
  { name: "editor", test: files(/creative_tools_window/) },
  { name: "sign_in", test: SIGN_IN },
  // The other screens and dialogs of each feature.
  { debugName: "features", name: featureOf, test: (id: string) => !RARE.test(id) },
].map((group, index, { length }) => ({ ...group, priority: length - index }));

function featureOf(id: string): string | null {
  const [, folder] = /^(?!.*node_modules).*[\\/]src[\\/](\w+)[\\/]/.exec(id) ?? [];
  return ["app", "core", "console", "design"].includes(folder ?? "") ? "frame" : (folder ?? null);
}

/**
 * On a busy machine a browser may run out of patience, and one slip in thousands of tests says nothing about Kivora. What
 * fails three times is broken. Whoever looks for what passes by luck says `--retry=0`.
 */
const retry = 2;

export default defineConfig({
  plugins: [
    react(),
    pictures(),
    blogInDevelopment,
    findRenamedFiles,
    findWhatIsNeededAtOnce,
    compileWhole,
    keepForLater,
    compressedFiles(),
  ],
  build: {
    target: "es2022",
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 2000,
    // Every browser that we support does it itself.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      treeshake,
      // Modules that some fetch when they need them, and others together with their own script, are no mistake.
      checks: { ineffectiveDynamicImport: false },
      output: {
        codeSplitting: { groups: SCRIPTS },
      },
    },
  },
  test: {
    // The rest of the processor is for the browser.
    maxWorkers: "90%",
    sequence: { sequencer: TestOrder },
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
          name: "units",
          include: ["{service,src}/**/*.test.{ts,tsx}"],
          // They start faster than processes.
          pool: "threads",
          // Loading the packages anew for each file took more than half of the time.
          isolate: false,
          setupFiles: "scripts/separate_tests.ts",
          // Newer versions of Node have a storage of their own, which would stand in front of the page's.
          execArgv: process.allowedNodeEnvironmentFlags.has("--experimental-webstorage")
            ? ["--no-experimental-webstorage"]
            : [],
          globalSetup: "scripts/time_zone.ts",
          // We change how it writes dates, which is to end with the file.
          server: { deps: { inline: ["dayjs"] } },
          environmentOptions: { jsdom: { resources: "usable" } },
        },
      },
      {
        extends: true,
        resolve,
        test: {
          name: "browser",
          include: ["e2e/*.test.ts"],
          globalSetup: "e2e/setup.ts",
          isolate: false,
          retry,
        },
      },
      {
        extends: true,
        resolve,
        test: {
          name: "other_browsers",
          include: ["e2e/browsers/*.test.ts"],
          globalSetup: "e2e/browsers/setup.ts",
          // Whole browsers start within each.
          testTimeout: 300_000,
          retry,
        },
      },
    ],
  },
});

import { StrictMode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { questionStore } from "../../../src/canvas";
import { changeSession } from "../../../src/console/account/account_session";
import { NUX_KEYS } from "../../../src/console/constants/hints";
import { beginConsole } from "../../../src/console/lifetime";
import { accountStore } from "../../../src/core/account/account_store";
import { openAccount } from "../../../src/core/account/open_account";
import { assetUploader } from "../../../src/core/assets/asset_uploader";
import type { FeatureFlags } from "../../../src/core/flags/feature_flags";
import { flagStore } from "../../../src/core/flags/flag_store";
import {
  CreativeToolsWindow,
  type CreativeToolsHost,
  type ItemUploadData,
  type StorageIds,
} from "../../../src/creative_tools";
import { dialogStack } from "../../../src/design/dialogs/open_dialog";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import "../../../src/design/theme/base.css";
import "../../../src/design/theme/fonts.css";
import "../../../src/design/theme/tokens.css";
import { loadi18nNamespaces } from "../../../src/strings";

/** A screen that hosts the editor, as the journal does, steered by a test. */
const host = {
  /** What the editor reported, by the names of its inputs. */
  calls: [] as [name: string, ...values: unknown[]][],
  collect: undefined as ((ids: StorageIds) => ItemUploadData) | undefined,
  isEmpty: undefined as (() => boolean) | undefined,
  finished: undefined as ItemUploadData | undefined,
  assetUploader,
  questionStore,

  personId: "",
  /** Besides those of the service. */
  featureFlags: {} as FeatureFlags,
  async signIn(authToken: string, personId: string): Promise<void> {
    host.personId = personId;
    await openAccount({ authToken, personId });
  },

  async open(attributes: Partial<CreativeToolsHost> = {}, role = "student"): Promise<void> {
    // Else a test would find the earlier one, which goes a moment later.
    flushSync(() => root.render(null));
    await flagStore.refresh();
    host.finished = undefined;
    beginConsole();
    // The hint about response frames would lie over the page.
    changeSession({ seenFeatureNux: Object.values(NUX_KEYS) });
    const account = { currentRole: role, personId: host.personId };
    for (const [name, value] of Object.entries(account)) {
      Object.defineProperty(accountStore, name, { value, configurable: true, writable: true });
    }
    flagStore.take({ ...flagStore.flags, ...host.featureFlags });
    root.render(
      <StrictMode>
        <CreativeToolsWindow
          key={++openings}
          onGetItemUploadData={(collect) => (host.collect = collect)}
          onIsDrawingStateEmpty={(isEmpty) => (host.isEmpty = isEmpty)}
          validateItem={async () => true}
          onDone={() => {
            host.finished = host.collect!(assetUploader.getS3Ids());
            host.calls.push(["onDone"]);
          }}
          onExit={(_event, isSure) => void host.calls.push(["onExit", isSure])}
          updateWindowTitle={(title) => void host.calls.push(["updateWindowTitle", title])}
          {...attributes}
        />
        <OverlayHost />
      </StrictMode>,
    );
  },

  close: () => root.render(null),
};

let openings = 0;
const root = createRoot(document.getElementById("root")!);
await loadi18nNamespaces();
declare global {
  var editorHost: typeof host;
}
globalThis.editorHost = host;
Object.assign(window, {
  beginAnew() {
    host.close();
    host.featureFlags = {};
    host.calls.length = 0;
    // As the journal does with a post that is given up.
    assetUploader.clearFileUploadMap();
    // As the router does when somebody goes elsewhere.
    dialogStack.takeAllAway();
    // The last test may have been in the phone app, or without its microphone.
    nativeBridgeMessageHandler.register({});
    Reflect.deleteProperty(navigator.mediaDevices, "getUserMedia");
  },
});

/*
 * Lets the phone app be pointed at another server and opens its log and feature flag screens, all
 * through messages to the native bridge. The text field and the list of known servers write to one
 * shared state, and nothing is sent until the check button closes the dialog. Each control appears
 * only if the app can take its message, and without a native configuration only the header is
 * left.
 */
import { useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { settingsStore } from "../../core/api/settings";
import { NativeBridge, NativeNamespace, type NativeError } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { laterBuildSettings } from "../../core/later_build_settings";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import styles from "./step.module.css";

/**
 * Used both to ask whether the app knows an action and to send it, so question and message can't
 * drift apart in namespace or shape.
 */
const debugMessage = (action: string, parameters?: Record<string, unknown>) => ({
  namespace: NativeNamespace.Debug,
  action,
  parameters,
});

/** Kivora's own people point test builds of the phone app at another server, and look into its logs. */
export default function DebugSettings({ dialog }: { dialog: OpenDialog<unknown> }) {
  const currentHost = settingsStore.nativeAppConfig?.tuvoApiEndpoint;
  // Empty means that nobody has chosen a server; the current one is only a placeholder and isn't
  // sent back.
  const [apiHost, setApiHost] = useState("");
  const finish = () => {
    // The dialog closes first and the change runs on by itself, so its outcome is told in a
    // separate message.
    dialog.close(undefined);
    // Where the fields weren't shown, apiHost is still empty and this sends nothing. Choosing the
    // current server again sends nothing either.
    if (apiHost && apiHost !== currentHost) void changeApiHost(apiHost);
  };
  return (
    <>
      <ModalHeader title="Debug Settings" endButton={<CheckButton onClick={finish} />} />
      {currentHost !== undefined && (
        <DialogContent className={styles.device}>
          {NativeBridge.canSendMessage(debugMessage("setApiHost")) && (
            <>
              <TextField
                fullWidth
                label="API Endpoint:"
                autoCapitalize="none"
                placeholder={currentHost}
                value={apiHost}
                onChange={({ target }) => setApiHost(target.value)}
              />
              <Select
                fullWidth
                aria-label="API Endpoint"
                placeholder="Choose one"
                value={apiHost}
                options={Object.entries(laterBuildSettings.apiHosts).map(([label, value]) => ({
                  label,
                  value,
                }))}
                onChange={setApiHost}
              />
            </>
          )}
          <HostButton action="viewLogs">View Logs</HostButton>
          <HostButton action="viewFeatureFlags">View Feature Flags</HostButton>
        </DialogContent>
      )}
    </>
  );
}

/** Opens a screen of the phone app. */
function HostButton({ action, children }: { action: string; children: string }) {
  const message = debugMessage(action);
  // Checked for each action by itself, so an app that knows viewLogs but not viewFeatureFlags
  // shows one button.
  if (!NativeBridge.canSendMessage(message)) return null;
  return (
    <Button variant="outlined" onClick={() => void NativeBridge.sendMessage(message)}>
      {children}
    </Button>
  );
}

async function changeApiHost(apiHost: string): Promise<void> {
  const message = debugMessage("setApiHost", { apiHost });
  // Asked again, now with the parameters filled in; the fields were shown on the strength of a
  // message without them.
  if (!NativeBridge.canSendMessage(message)) return;
  try {
    await NativeBridge.sendMessage(message);
    void tell({ title: "API Endpoint Updated!" });
  } catch (error) {
    // `message` is already the outgoing one here, hence the other name for the text of the error.
    const { title, message: words } = getNativeErrorAlertStrings(error as NativeError);
    // An error without a title of its own, or with an empty one, gets the general title.
    void tell({ title: title || t("nativeError:unexpectedSetApiHostErrorTitle"), message: words });
  }
}

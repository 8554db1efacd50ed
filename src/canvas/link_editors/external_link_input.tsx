/*
 * Takes a typed web address, has the caller look it up and shows how that ended. Typing, network
 * changes and look-up results all pass as actions through changeLinkInput, and the state it
 * returns decides what can be done next. A look-up starts only from the status "valid"; its answer
 * is turned into one more action, unless the field was emptied meanwhile. The link itself is left
 * to the callbacks, so nothing here writes to the object.
 */
import type { FabricObject } from "fabric";
import { useEffect, useId, useReducer, useRef } from "react";
import { flagStore } from "../../core/flags/flag_store";
import { useOnlineStatus } from "../../core/network/use_online_status";
import { LatestOnly } from "../../core/utils/latest_only";
import { joinClasses } from "../../design/core/join_classes";
import { CircularProgress } from "../../design/core/circular_progress";
import { GreenCheckButton } from "../../design/kit/green_check_button";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { View } from "../../design/layout/view";
import { ImageAssets } from "../../design/pictures/image_assets";
import { canvasLinkUtils } from "../links/canvas_link_utils";
import { LINK_STATUS, type LinkDetails } from "../links/kivora_link";
import { changeLinkInput, type LinkInputAction, type LinkInputState } from "./link_input_state";
import styles from "./link_editors.module.css";
import { withScheme } from "./web_address";

interface ExternalLinkInputProps {
  /** The object whose link is edited. Without one the address is for something new. */
  fabricObject?: FabricObject;
  /** Its answer tells why an address isn't linked. Nobody wants it any more once the field was emptied. */
  onInsertExternalLink: (address: string, isStillWanted: () => boolean) => Promise<LinkDetails>;
  /**
   * Called only when there is a fabricObject; without one, emptying the field is reported by
   * onChangeText alone.
   */
  onRemove: () => void;
  /**
   * Gets the text as typed, without trimming or a scheme, and an empty string when the field is
   * emptied.
   */
  onChangeText?: (text: string) => void;
  autoFocus?: boolean;
  width?: number;
}

/**
 * Maps the statuses that leave the object unlinked to the action that explains why. A status that
 * isn't listed counts as linked, and that includes "bad_url", which still makes a link.
 */
const REFUSALS: Record<string, "inappropriate" | "failed" | "blocked"> = {
  [LINK_STATUS.BAD_WORDS_URL]: "inappropriate",
  [LINK_STATUS.NETWORK_ERROR]: "failed",
  [LINK_STATUS.LINKS_DISABLED_OVERRIDE]: "blocked",
};

/** A field for the address of a web page. */
export function ExternalLinkInput({
  fabricObject,
  onInsertExternalLink,
  onRemove,
  onChangeText,
  autoFocus,
  width,
}: ExternalLinkInputProps) {
  const isOnline = useOnlineStatus();
  const isDisabled = flagStore.isOn("disable-link-tool");
  // The reducer is written inline because it needs isOnline of the current render. The state
  // starts without a status, so nothing can be submitted until the effect below has sent its first
  // action.
  const [state, dispatch] = useReducer(
    (before: LinkInputState, action: LinkInputAction) => changeLinkInput(before, action, isOnline),
    { urlInput: canvasLinkUtils.getLinkURL(fabricObject) ?? "", isLoading: false },
  );
  const field = useRef<HTMLInputElement>(null);
  const messageId = useId();
  // Lives in a ref so that submit and remove share one instance across renders; a new one for each
  // render would know nothing of a look-up already running.
  const lookups = useRef(new LatestOnly());
  const { urlInput, status, errorMessage, isLoading } = state;

  // Also runs after the first render, where "online" checks the address the object came with. The
  // switched-off flag goes first, because "blocked" must win whatever the network does.
  useEffect(() => {
    if (isDisabled) dispatch({ type: "blocked" });
    else dispatch({ type: isOnline ? "online" : "offline" });
  }, [isOnline, isDisabled]);

  const submit = async () => {
    // The Enter key gets here without passing the check button, so the button's disabled state
    // isn't enough. isLoading keeps a second Enter from starting the same look-up again.
    if (status !== "valid" || isLoading) return;
    // Taken before the wait, so that remove can outdate this look-up while it runs.
    const isLatest = lookups.current.start();
    dispatch({ type: "submit" });
    const details = await onInsertExternalLink(withScheme(urlInput), isLatest).catch(() => undefined);
    // Without this, a late answer would put a message or a status on a field that has been emptied
    // since.
    if (!isLatest()) return;
    // For example, "bad_words_url" gives "inappropriate", while "ok_url" isn't in the table and
    // gives "linked".
    dispatch({ type: details ? (REFUSALS[details.url_status] ?? "linked") : "failed" });
  };
  // Empties the field, and unlinks the object if there is one. It works during a look-up too,
  // since the button depends only on there being text.
  const remove = () => {
    if (status === "blocked") return;
    lookups.current.cancel();
    if (fabricObject) onRemove();
    dispatch({ type: "remove" });
    onChangeText?.("");
    // The button just pressed disappears with the text, so the keyboard focus has to be moved to
    // the field, which is rendered in every state.
    field.current!.focus();
  };

  // An address that is only half typed counts as well: "beans" is "invalid" until a dot and an
  // ending follow.
  const isRefused = status === "invalid" || status === "blocked";
  return (
    <div className={styles.editor}>
      <View className={joinClasses(styles.field, isRefused && styles.refused)} style={{ width }}>
        <input
          ref={field}
          data-testid=":external-link-textinput"
          aria-label="external-link-textinput"
          placeholder="Enter a website URL"
          inputMode="url"
          enterKeyHint="go"
          autoCapitalize="none"
          autoCorrect="off"
          autoComplete="off"
          spellCheck={false}
          // What is typed meanwhile would be lost.
          readOnly={isDisabled || isLoading}
          autoFocus={autoFocus && !isDisabled}
          aria-invalid={isRefused}
          aria-describedby={messageId}
          dir="auto"
          className={styles.input}
          value={urlInput}
          onChange={({ target: { value: text } }) => {
            dispatch({ type: "type", text });
            onChangeText?.(text);
          }}
          onKeyDown={(event) => {
            if (event.key === "Enter") void submit();
          }}
        />
        {urlInput && (
          <ToolImageButton
            testID=":external-link-cancel-button"
            accessibilityLabel="cancel-link"
            imageSrc={ImageAssets.Icons.x_black}
            className={styles.smallButton}
            onPress={remove}
          />
        )}
      </View>
      {isLoading ? (
        <div className={styles.done}>
          <CircularProgress size={20} />
        </div>
      ) : (
        <GreenCheckButton
          testID=":external-link-done-button"
          accessibilityLabel="Add Link"
          className={styles.done}
          isDisabled={status !== "valid"}
          onPress={() => void submit()}
        />
      )}
      <div id={messageId} role="alert" className={styles.message}>
        {errorMessage && <span>{errorMessage}</span>}
      </div>
    </div>
  );
}

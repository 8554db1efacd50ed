/*
 * Offers two ways of linking the selected object: typing a web address or picking a page. The
 * current link is read from the object on each render and isn't copied into state, and each change
 * goes through the actions. A linked page hides the address field, and a linked address or text in
 * the field hides the page picker. With neither, both are shown, provided there are pages to pick.
 */
import type { FabricObject } from "fabric";
import { useContext, useState } from "react";
import { deviceInfo } from "../../core/environment/device_info";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { OutsideClick } from "../../design/overlays/outside_click";
import { Pressable } from "../../design/kit/pressable";
import { SizeClassContext } from "../../design/layout/size_class";
import { View } from "../../design/layout/view";
import { ImageAssets } from "../../design/pictures/image_assets";
import { canvasLinkUtils } from "../links/canvas_link_utils";
import { DELETED_PAGE, LINK_TYPE, RELATIVE_LINK_TYPE, type RelativeLinkType } from "../links/kivora_link";
import { ContextMenuOptions } from "../object_menu/context_menu_options";
import { isSmallSize, type DropModes } from "../object_menu/menu_drop";
import type { ContextMenuItem } from "../object_menu/menu_items";
import type { ObjectMenuActions } from "../object_menu/object_menu_actions";
import type { OverlayInputs } from "../object_menu/overlay_inputs";
import { ExternalLinkInput } from "./external_link_input";
import styles from "./link_editors.module.css";

interface LinkEditorProps {
  actions: ObjectMenuActions;
  /**
   * Only passed on to the list of pages, which opens in this direction.
   */
  dropMode: DropModes["vertical"];
}

const { NEXT_PAGE, PREV_PAGE } = RELATIVE_LINK_TYPE;

/**
 * Builds one menu entry for a neighbouring page. The text goes into the label too: "Next" is read
 * out as "Link to Next Page Button".
 */
const relativeItem = (
  action: RelativeLinkType,
  testId: ContextMenuItem["testId"],
  text: string,
  icon: string,
): ContextMenuItem => ({
  action,
  testId,
  text,
  accessibilityLabel: `Link to ${text} Page Button`,
  iconSrc: icon,
});

/**
 * Both candidates, in the order shown. Which of them appear is decided on render, by comparing
 * their action with the directions the scene allows.
 */
const RELATIVE_ITEMS = [
  relativeItem(NEXT_PAGE, ":link-to-next-page-btn", "Next", ImageAssets.Icons.redo_black),
  relativeItem(PREV_PAGE, ":link-to-previous-page-btn", "Previous", ImageAssets.Icons.undo_black),
];

/** Links an object to a web page, or to a page of the post. */
export function LinkEditor({ actions, dropMode }: LinkEditorProps) {
  const { object, scene } = actions;
  const { getPagesForLinking, getPageDetails } = scene.inputs;
  const { size } = useContext(SizeClassContext);
  const [isDropdownOpen, setDropdownOpen] = useState(false);
  const address = canvasLinkUtils.getLinkURL(object);
  // Starts as true when the object already has an address, because the field then opens with that
  // text without reporting it through onChangeText.
  const [hasUrlText, setHasUrlText] = useState(Boolean(address));
  // Shared by the field and the picker so that they line up.
  const width = isSmallSize(size) ? 178 : 250;

  // Undefined both for an object without a link and for one that leads to a web address.
  const page = linkedPage(object, getPageDetails);
  // The scene may offer no pages at all; both lists are empty then and the picker stays hidden.
  const { relativePages = [], absolutePages = [] } = getPagesForLinking?.() ?? {};
  // Directions come before the single pages, and a direction the scene doesn't list is left out.
  const items = [
    ...RELATIVE_ITEMS.filter(({ action }) => relativePages.includes(action as RelativeLinkType)),
    ...absolutePages,
  ];
  // A deleted page shows the picker even when no pages are left, as its remove button is the only
  // way here to get rid of the link. Otherwise there must be something to pick and no address,
  // linked or half typed. With "bea" in the field the picker is gone; once the field is emptied it
  // returns.
  const canPickPage = page?.title === DELETED_PAGE || (!address && items.length > 0 && !hasUrlText);

  return (
    <View className={styles.panel}>
      {!page && (
        <ExternalLinkInput
          fabricObject={object}
          onInsertExternalLink={(typed) => actions.linkToAddress(typed)}
          width={width}
          autoFocus={!deviceInfo.isTouchEnabled}
          onRemove={() => {
            // The link has to go as well as the text: while the object still has an address,
            // canPickPage stays false.
            actions.unlink();
            setHasUrlText(false);
          }}
          onChangeText={(text) => setHasUrlText(text !== "")}
        />
      )}
      {canPickPage && (
        <OutsideClick
          disabled={!isDropdownOpen}
          onOutsideClick={() => setDropdownOpen(false)}
          className={styles.picker}
          style={{ width }}
        >
          <Pressable
            testID=":page-picker-button"
            accessibilityLabel="Link to a Specific Page"
            aria-haspopup="menu"
            aria-expanded={isDropdownOpen}
            className={styles.pickerButton}
            onPress={(event) => {
              // Some browsers don't focus a button when it is clicked, so the focus is set here.
              event.currentTarget.focus();
              setDropdownOpen(!isDropdownOpen);
            }}
          >
            <span className={styles.title}>{page?.title ?? "Link to Page"}</span>
            {!page && <img src={ImageAssets.Icons.arrow_down_black} alt="" className={styles.arrow} />}
          </Pressable>
          {page && (
            <ToolImageButton
              testID=":remove-page-link-button"
              accessibilityLabel="Remove Page Link"
              imageSrc={ImageAssets.Icons.x_black}
              className={styles.smallButton}
              onPress={() => actions.unlink()}
            />
          )}
          {isDropdownOpen && items.length > 0 && (
            <ContextMenuOptions
              accessibilityLabel="Pages"
              options={items}
              onSelectAction={(chosen) => {
                // Closing is up to this handler, since choosing an entry is a press inside the
                // OutsideClick area.
                setDropdownOpen(false);
                actions.linkToPage(chosen);
              }}
              isScrollable
              dropMode={dropMode}
              style={{ width: "100%" }}
            />
          )}
        </OutsideClick>
      )}
    </View>
  );
}

/**
 * Finds the title to show for a linked page. An object without a link and one with a web address
 * both give undefined, which makes the editor show the address field.
 */
function linkedPage(
  object: FabricObject,
  getPageDetails: OverlayInputs["getPageDetails"],
): { title: string } | undefined {
  const type = canvasLinkUtils.getLinkTypeForObject(object);
  if (!type || type === LINK_TYPE.EXTERNAL) return undefined;
  // The type was read from kivoraLink, so that can't be null here. When getPageDetails is missing
  // or finds nothing, the page counts as deleted, and the link can still be removed.
  return getPageDetails?.(type, object.kivoraLink!.destination) ?? { title: DELETED_PAGE };
}

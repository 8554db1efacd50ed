/*
 * Draws the round link button of one object, with a card that tells where the link leads and a
 * border around the object while the card is shown. It keeps no state: the parent holds which card
 * is shown, and hover, focus, presses and outside clicks report back through the callbacks. A
 * press either asks for the card or follows the link, depending on whether the card is already
 * open.
 */
import type { FabricObject } from "fabric";
import { OutsideClick } from "../../design/overlays/outside_click";
import { Pressable } from "../../design/kit/pressable";
import type { Style } from "../../design/layout/style_sheet";
import { ImageAssets } from "../../design/pictures/image_assets";
import { DELETED_PAGE } from "../links/kivora_link";
import { buttonBox, hitSlop, type ButtonProps } from "./button_box";
import { LinkDetailsCard } from "./link_details_card";
import { ObjectBorder } from "./object_border";
import { ObjectButton } from "./object_button";
import styles from "./object_buttons.module.css";

/** Where a link leads: to a page of the post, if it has a `pageId`, or to the web. */
export interface LinkTarget {
  title?: string;
  url?: string;
  pageId?: string | null;
}

interface Props extends ButtonProps {
  object: FabricObject;
  target: LinkTarget;
  /** Where the card lies on the canvas. */
  cardPlace: Style;
  isCardShown: boolean;
  /** The card shows for a moment, as the link is new. */
  isFlashing: boolean;
  onShowCard: () => void;
  onHideCard: () => void;
  onFollow: () => void;
}

/** Shows where an object leads and, pressed again, goes there: fingers can't hover. */
export function LinkButton({ object, target, isCardShown, onShowCard, onHideCard, ...props }: Props) {
  const { size, cardPlace, isFlashing, onFollow } = props;
  // The card is drawn inside the button, so its place on the canvas is made relative to this box:
  // a card at left 225 in a box at left 385 gets left -160. Both need a numeric left and top, as
  // anything else becomes NaN.
  const box = buttonBox(props);
  // A flashing card counts as open, so the first press on it follows the link. The border and the
  // outside click depend on isCardShown alone.
  const isOpen = isCardShown || isFlashing;
  return (
    <>
      {isCardShown && <ObjectBorder fabricObject={object} />}
      <OutsideClick disabled={!isCardShown} onOutsideClick={onHideCard} className={styles.button} style={box}>
        <Pressable
          testID=":link-action-button"
          accessibilityLabel={spokenLabel(target.title)}
          accessibilityRole="link"
          isDisabled={props.isDisabled}
          focusable={props.focusable}
          className={styles.fill}
          hitSlop={hitSlop(props)}
          onPress={() => {
            // With a mouse, hovering has usually opened the card already, so one click is enough
            // to follow; without hover the first press ends here.
            if (!isOpen) {
              onShowCard();
              return;
            }
            onFollow();
            onHideCard();
          }}
          onHoverStart={onShowCard}
          onHoverEnd={onHideCard}
          onFocus={onShowCard}
          onBlur={onHideCard}
        >
          {(state) => (
            <>
              {(isOpen || state === "active") && (
                <LinkDetailsCard
                  linkDetails={target}
                  calculatedStyles={{
                    ...cardPlace,
                    left: Number(cardPlace.left) - Number(box.left),
                    top: Number(cardPlace.top) - Number(box.top),
                  }}
                />
              )}
              <ObjectButton
                buttonSize={size}
                position={{ x: size / 2, y: size / 2 }}
                imageSrc={ImageAssets.Icons.link_black}
                isHovered={isOpen}
                isActive={state === "active"}
              />
            </>
          )}
        </Pressable>
      </OutsideClick>
    </>
  );
}

function spokenLabel(title: string | undefined): string {
  // The title of a deleted page is spoken alone, as there is nothing to follow. An empty title is
  // treated like a missing one.
  if (title === DELETED_PAGE) return DELETED_PAGE;
  return title ? `Follow Link to ${title}` : "Follow Link";
}

import { type MouseEvent, type ReactNode, useEffect, useRef } from "react";
import { ObjectButton } from "../../canvas";
import type { CompositeImageHotspot, HotspotAction, ItemPageRecord } from "../../core/records/item";
import { getResizedImageUrlFromResizableUrl } from "../../core/utils/resizable_image_url";
import { ButtonBase } from "../../design/core/button_base";
import { fromWidth } from "../../design/layout/size_class";
import { ImageAssets } from "../../design/pictures/image_assets";
import styles from "./click_map_view.module.css";
import type { FittedImage } from "./fit_image";
import {
  getButtonSize,
  getHotSpotBox,
  placeButtons,
  VOICE_PLAYER_WIDTH,
  type ButtonPlace,
  type HotSpotBox,
} from "./hot_spot_geometry";
import { PageImage } from "./page_image";

/** How long a finger may come back to make a double tap of the first one. */
const DOUBLE_TAP_MILLISECONDS = 500;

interface ClickMapViewProps {
  itemId: string;
  page: ItemPageRecord;
  fit: FittedImage;
  /** What the post is, for screen readers. */
  label: string;
  /** Width and height of the box for which the picture is asked. */
  thumbnailSize: number;
  /** The film with this number on the page plays at once there. */
  onOpen: (activePayloadIndex?: number) => void;
}

/** A page in a feed: a press anywhere opens the post. */
export function ClickMapView({ itemId, page, fit, label, thumbnailSize, onOpen }: ClickMapViewProps) {
  const tap = useTap(() => onOpen());
  const hotSpots = page.composite_image_map?.compositeImageMap ?? [];
  const src = getResizedImageUrlFromResizableUrl(
    thumbnailSize,
    thumbnailSize,
    page.composite_image_resizable_url ?? "",
    true,
  );
  return (
    <>
      <ButtonBase testId=":open-item-modal" aria-label={label} className={styles.surface} onClick={tap}>
        <PageImage itemId={itemId} page={page} src={src} fit={fit} />
      </ButtonBase>
      <HotSpotLayer fit={fit}>
        {hotSpots.map((hotSpot, index) => (
          // eslint-disable-next-line react/no-array-index-key -- a hot spot is its place in the list
          <FeedHotSpot key={index} hotSpot={hotSpot} fit={fit} label={label} onOpen={() => onOpen(index)} />
        ))}
      </HotSpotLayer>
    </>
  );
}

/** Lies over the picture, and lets presses through beside what it holds. */
export function HotSpotLayer({ fit, children }: { fit: FittedImage; children: ReactNode }) {
  return (
    <div className={styles.layer} style={{ left: fit.left, height: fit.imageHeight }}>
      {children}
    </div>
  );
}

interface FeedHotSpotProps {
  hotSpot: CompositeImageHotspot;
  fit: FittedImage;
  label: string;
  onOpen: () => void;
}

/** Films open the post; voices and links only show that they are there. */
function FeedHotSpot({ hotSpot, fit, label, onOpen }: FeedHotSpotProps) {
  const hasVideo = findAction(hotSpot, "video") !== undefined;
  const icons = [
    findAction(hotSpot, "link") && ImageAssets.Icons.link_black,
    findAction(hotSpot, "audio") && ImageAssets.Icons.audio_black,
  ].filter((icon) => icon !== undefined);
  const size = getButtonSize(fromWidth(fit.width));
  const places = placeButtons(hotSpot, fit, {
    count: Math.max(1, icons.length),
    size,
    openWidth: VOICE_PLAYER_WIDTH,
  });
  return (
    <>
      {hasVideo && (
        <ButtonBase
          testId=":watch-video"
          aria-label={label}
          className={styles.hotSpot}
          style={boxStyle(getHotSpotBox(hotSpot, fit.scale))}
          onClick={onOpen}
        />
      )}
      {icons.map((icon, index) => (
        <span key={icon} aria-hidden>
          <ObjectButton buttonSize={size} position={places[index]!} imageSrc={icon} />
        </span>
      ))}
    </>
  );
}

type Payload<Kind extends HotspotAction["action"]> = Extract<HotspotAction, { action: Kind }>["payload"];

/** The first of its kind counts. */
export function findAction<Kind extends HotspotAction["action"]>(
  { actions }: CompositeImageHotspot,
  kind: Kind,
): Payload<Kind> | undefined {
  return actions.find(({ action }) => action === kind)?.payload as Payload<Kind> | undefined;
}

export function boxStyle({ x, y, width, height, angle }: HotSpotBox) {
  return { left: x, top: y, width, height, transform: `translate(-50%, -50%) rotate(${angle}deg)` };
}

export function buttonStyle({ x, y }: ButtonPlace, size: number) {
  return { left: x - size / 2, top: y - size / 2, width: size, height: size };
}

/** A mouse acts at once. A finger waits for a moment, in which a second tap takes the first one back. */
function useTap(press: () => void): (event: MouseEvent) => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return ({ nativeEvent }) => {
    const isTouch = (nativeEvent as PointerEvent).pointerType === "touch";
    const isSecondTap = timer.current !== undefined;
    clearTimeout(timer.current);
    timer.current = undefined;
    if (!isTouch) return press();
    if (isSecondTap) return undefined;
    timer.current = setTimeout(() => {
      timer.current = undefined;
      press();
    }, DOUBLE_TAP_MILLISECONDS);
    return undefined;
  };
}

/*
 * Draws a small picture of the page with a frame around the part in view, and two zoom buttons
 * beside it. The canvas size determines the map size, and from the two come the scales that turn
 * canvas pixels into map pixels for the frame and map pixels into canvas pixels for gestures. It
 * holds no view state: gestures and buttons call back, and the frame moves when a new view comes
 * in. The picture arrives separately, through a window event.
 */
import { useEffect, useRef, useState } from "react";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { TouchTracker } from "../../design/kit/touch_tracker";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { CompositeImageData } from "../scene/composite_image";
import type { CanvasDimensions } from "./canvas_viewport_manager";
import { navigatorSize } from "./navigator_size";
import { useMapGestures } from "./use_map_gestures";
import styles from "./viewport_navigator.module.css";
import { MAX_ZOOM, MIN_ZOOM } from "./zoom_levels";

/** Of the page on the canvas. */
export interface ShownPart {
  /** 1 shows all of it. */
  zoom: number;
  /** Where its middle lies, in canvas pixels. */
  x: number;
  /**
   * At half the canvas height the shown part is in the middle of the page. A larger value means
   * that the page lies lower, so the frame moves up.
   */
  y: number;
}

interface ViewportNavigatorProps {
  view: ShownPart;
  canvasDimensions: CanvasDimensions;
  onPanStart: () => void;
  /** Canvas pixels. */
  onPan: (dx: number, dy: number, event: Event) => void;
  onPanEnd: () => void;
  onZoomIn: () => void;
  onZoomOut: () => void;
  /**
   * When false, the panel shrinks to no height, turns transparent, takes no pointer events and has
   * its buttons disabled.
   */
  isOpen: boolean;
  /**
   * When false, the whole tracker gets display none, whatever isOpen says.
   */
  visible: boolean;
}

/** Of the buttons, as far as the map is high enough for both. */
function buttonSizeBeside(mapHeight: number): { side: number; icon: number } {
  // Two buttons of 48 take 96 pixels, which fit beside a map of 104. A map 160 wide for a canvas
  // twice as wide as high is only 80 high and gets buttons of 30.
  if (mapHeight >= 104) return { side: 48, icon: 24 };
  return mapHeight > 70 ? { side: 30, icon: 20 } : { side: 24, icon: 16 };
}

/** A map of the page that marks the part in view, with buttons to zoom. It moves aside for strokes that come near. */
export function ViewportNavigator({
  canvasDimensions,
  view,
  onPanStart,
  onPan,
  onPanEnd,
  onZoomIn,
  onZoomOut,
  isOpen,
  visible,
}: ViewportNavigatorProps) {
  // The gestures hook attaches its wheel listener in an effect that doesn't run again when the
  // panel opens or closes. The element must therefore be there from the start, which is why isOpen
  // and visible change styles instead of leaving it out.
  const panel = useRef<HTMLDivElement>(null);
  const map = navigatorSize(canvasDimensions);
  const { zoom } = view;
  // The map keeps the aspect of the canvas, so both scales come out equal: a canvas of 1600 by 800
  // on a map of 160 by 80 gives 10 each way.
  const scaleX = canvasDimensions.width / map.width;
  const scaleY = canvasDimensions.height / map.height;
  const gestures = useMapGestures({
    panel,
    zoom,
    scaleX,
    scaleY,
    onPanStart,
    onPan,
    onPanEnd,
    onZoomIn,
    onZoomOut,
  });

  // The canvas may have been turned since it was moved.
  const within = (start: number, side: number) => Math.min(Math.max(start, 0), side - side / zoom);

  const buttonSize = buttonSizeBeside(map.height);
  const button = { width: buttonSize.side, height: buttonSize.side };
  // The const assertion keeps resizeMode the literal "contain"; otherwise its type would widen to
  // string.
  const icon = { resizeMode: "contain", style: iconOf(buttonSize.icon) } as const;

  // The frame is the map divided by zoom, and its corner is found by undoing the view's shift.
  // With a canvas 1000 wide, a map 100 wide, zoom 2 and x 500, left is (500 - 250) / 10 = 25 and
  // the width 50, so the frame is centred. At zoom 1 the limit for left is 0 and the frame covers
  // the map.
  return (
    <TouchTracker
      hitSlopLeft={1000}
      hitSlopRight={20}
      hitSlopBottom={20}
      dimensions={`${map.width} ${map.height} ${isOpen}`}
      style={{
        display: visible ? undefined : "none",
        width: map.width + 50,
        height: isOpen ? map.height + 20 : 0,
      }}
    >
      {(isTouched, isTouchTarget) => {
        // A touch nearby that isn't meant for the panel shifts it by more than the tracker's width
        // and stops it from taking pointer events. A touch on the panel itself must not do so, or
        // it would slip away from the finger.
        const isInTheWay = isTouched && !isTouchTarget;
        return (
          <div
            ref={panel}
            className={styles.panel}
            data-testid=":viewport-container"
            aria-hidden={!isOpen}
            style={{
              opacity: isOpen ? 1 : 0,
              height: isOpen ? map.height + 4 : 0,
              right: isInTheWay ? map.width + 60 : 0,
              pointerEvents: isOpen && !isInTheWay ? undefined : "none",
            }}
          >
            <div className={styles.map} style={map} {...gestures}>
              <PagePicture />
              <div
                className={styles.view}
                style={{
                  width: map.width / zoom,
                  height: map.height / zoom,
                  left: within((canvasDimensions.width / 2 - view.x / zoom) / scaleX, map.width),
                  top: within((canvasDimensions.height / 2 - view.y / zoom) / scaleY, map.height),
                }}
              />
            </div>
            <div className={styles.buttons}>
              <ToolImageButton
                testID=":zoom-in-button"
                accessibilityLabel="Zoom in"
                className={styles.button}
                style={button}
                imageSrc={ImageAssets.Icons.zoom_in_black}
                imageDisabledSrc={ImageAssets.Icons.zoom_in_disabled}
                imageProps={icon}
                isDisabled={!isOpen || zoom >= MAX_ZOOM}
                onPress={onZoomIn}
              />
              <ToolImageButton
                testID=":zoom-out-button"
                accessibilityLabel="Zoom out"
                className={styles.button}
                style={button}
                imageSrc={ImageAssets.Icons.zoom_out_black}
                imageDisabledSrc={ImageAssets.Icons.zoom_out_disabled}
                imageProps={icon}
                isDisabled={!isOpen || zoom <= MIN_ZOOM}
                onPress={onZoomOut}
              />
            </div>
          </div>
        );
      }}
    </TouchTracker>
  );
}

/** All that changes here with each stroke. */
function PagePicture() {
  // Kept in a component of its own, so that a new picture renders this image again and not the
  // whole navigator. Until the first event there is nothing to show.
  const [picture, setPicture] = useState<string>();
  useEffect(() => {
    const follow = (event: Event) => {
      // The detail may come without an uncropped picture; the last one then stays.
      const { uncropped } = (event as CustomEvent<Partial<CompositeImageData>>).detail;
      if (uncropped) setPicture(uncropped.imageUrl);
    };
    window.addEventListener("drawing:thumbnail:changed", follow);
    return () => window.removeEventListener("drawing:thumbnail:changed", follow);
  }, []);
  return picture && <img className={styles.picture} src={picture} alt="" draggable={false} />;
}

function iconOf(side: number): { width: number; height: number } {
  return { width: side, height: side };
}

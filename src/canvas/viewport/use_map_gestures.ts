/*
 * Turns pointer and wheel events into pan distances in canvas pixels and single zoom steps, and
 * leaves the moving itself to the callbacks. Pointers are kept by id from down to up or cancel:
 * one pans, two pinch. The wheel pans as well, or zooms while ctrlKey is set. Both ways of zooming
 * go through zoomTo, which compares the wish with the zoom that the caller last passed in.
 */
import { useEffect, useEffectEvent, useRef, type PointerEvent, type RefObject } from "react";
import { deviceInfo } from "../../core/environment/device_info";
import { MAX_ZOOM, MIN_ZOOM } from "./zoom_levels";

interface MapGestures {
  panel: RefObject<HTMLElement | null>;
  zoom: number;
  /** Canvas pixels for each pixel of the map. */
  scaleX: number;
  scaleY: number;
  /**
   * Called once for a drag, before its first onPan. The wheel pans without it and without
   * onPanEnd.
   */
  onPanStart: () => void;
  onPan: (dx: number, dy: number, event: Event) => void;
  onPanEnd: () => void;
  onZoomIn: () => void;
  onZoomOut: () => void;
}

interface Point {
  clientX: number;
  clientY: number;
}

const WHEEL_ZOOM = 0.05;
/** How far beyond the first and last level a gesture is followed. */
const BEYOND_LEVELS = 0.25;

/** Drags and pinches on the map, and the wheel over the panel, become pans and whole steps of zoom. */
export function useMapGestures(options: MapGestures) {
  const { panel, zoom, scaleX, scaleY, onPanStart, onPan, onPanEnd, onZoomIn, onZoomOut } = options;
  const fingers = useRef(new Map<number, Point>());
  const isPanning = useRef(false);
  const pinchStart = useRef<number>(undefined);
  /** Where a gesture has brought the zoom, between two levels. */
  const fluidZoom = useRef<number>(undefined);

  const zoomTo = (wanted: number): void => {
    fluidZoom.current = Math.min(Math.max(wanted, MIN_ZOOM - BEYOND_LEVELS), MAX_ZOOM + BEYOND_LEVELS);
    // Rounds to the nearest half. From zoom 2, a wheel turn with deltaY -3 gives 2.15, which stays
    // at 2; the next gives 2.3, which rounds to 2.5 and asks for one step in.
    const level = Math.round(fluidZoom.current * 2) / 2;
    if (level === zoom) return;
    fluidZoom.current = undefined;
    if (level < zoom) onZoomOut();
    else onZoomIn();
  };

  // As an effect event it reads the latest zoom and callbacks, though the effect below depends on
  // the panel alone.
  const turnWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    if (event.ctrlKey) {
      zoomTo((fluidZoom.current ?? zoom) - WHEEL_ZOOM * event.deltaY);
      return;
    }
    const direction = deviceInfo.isMacDevice ? -1 : 1;
    onPan(direction * event.deltaX, direction * event.deltaY, event);
  });

  // React listens to the wheel in a way that can't keep the page from scrolling.
  useEffect(() => {
    const element = panel.current!;
    element.addEventListener("wheel", turnWheel, { passive: false });
    return () => element.removeEventListener("wheel", turnWheel);
  }, [panel]);

  const endPointer = (event: PointerEvent<HTMLElement>): void => {
    fingers.current.delete(event.pointerId);
    pinchStart.current = undefined;
    fluidZoom.current = undefined;
    // A finger that stays down goes on with the pan, so the end is told when the last one leaves.
    if (fingers.current.size > 0 || !isPanning.current) return;
    isPanning.current = false;
    onPanEnd();
  };

  return {
    onPointerDown(event: PointerEvent<HTMLElement>): void {
      event.stopPropagation();
      // Moves keep coming here when the finger leaves the map.
      event.currentTarget.setPointerCapture(event.pointerId);
      fingers.current.set(event.pointerId, { clientX: event.clientX, clientY: event.clientY });
      if (fingers.current.size > 1 || zoom === MIN_ZOOM) return;
      isPanning.current = true;
      onPanStart();
    },
    onPointerMove(event: PointerEvent<HTMLElement>): void {
      const previous = fingers.current.get(event.pointerId);
      if (!previous) return;
      fingers.current.set(event.pointerId, { clientX: event.clientX, clientY: event.clientY });
      if (fingers.current.size > 1) {
        const [first, second] = fingers.current.values();
        const distance = Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY);
        // The first move with two fingers sets the reference, so its ratio is 1. At zoom 1,
        // spreading from 100 to 125 pixels then wishes for 1.25, which rounds to 1.5.
        pinchStart.current ??= distance;
        zoomTo((zoom * distance) / pinchStart.current);
      } else if (isPanning.current) {
        // The page moves against the finger, so that the marked part moves with it. With scaleX 10
        // and zoom 2, a drag of 5 pixels to the right pans by -100 canvas pixels.
        const dx = (previous.clientX - event.clientX) * scaleX * zoom;
        const dy = (previous.clientY - event.clientY) * scaleY * zoom;
        onPan(dx, dy, event.nativeEvent);
      }
    },
    onPointerUp: endPointer,
    onPointerCancel: endPointer,
  };
}

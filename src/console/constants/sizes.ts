// Sizes in pixels.

/** Width and height of a post's picture that is shown large. */
export const ITEM_MODAL_IMAGE_SIZE = 1600;

/** A narrower window counts as a phone. */
export const MOBILE_SCREEN_MAX_WIDTH = 992;

export const VIDEO_ITEM_SIZE = { width: 522, height: 435 } as const;

/** What the screen for a new post takes from the window's height. */
export const CREATE_ITEM_SPACING = {
  TOP_SPACE: 65,
  TOP_PADDING: 20,
  BOTTOM_SPACE: 65,
  BOTTOM_PADDING: 10,
} as const;

/** What the screen for editing a post takes from the window's width (the first) and height. */
export const EDIT_ITEM_SPACING = {
  LEFT_RIGHT_PADDING: 20,
  TOP_SPACE: 70,
  BOTTOM_SPACE: 117,
  CAPTION_SPACE: 28,
  BOTTOM_PADDING: 10,
} as const;

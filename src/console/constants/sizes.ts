// Sizes in pixels.

/** Width and height of a post's picture that is shown large. */
export const ITEM_MODAL_IMAGE_SIZE = 1600;

/** A narrower window counts as a phone. */
export const MOBILE_SCREEN_MAX_WIDTH = 992;

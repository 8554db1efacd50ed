/**
 * The control whose menu was used last. When an entry opens a dialog, the entry itself is gone by the time the dialog
 * gives the focus back.
 */
export const menuAnchor: { last?: HTMLElement } = {};

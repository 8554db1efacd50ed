import { observable } from "mobx";

/** In whose form dates are written. What writes them comes with the first screen that shows one. */
export const dateLanguage = observable.box("en");

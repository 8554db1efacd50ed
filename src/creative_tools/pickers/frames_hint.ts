import { observable, runInAction } from "mobx";
import { addSeenFeatureNux, shouldShowFeatureNux } from "../../console/account/seen_hints";
import { NUX_KEYS } from "../../console/constants/hints";

const FLOWS = ["create_template", "edit_template", "present-activity"];
const { FRAMES_ITEM } = NUX_KEYS;

/** Introduces response frames: once to each account, and whenever somebody asks. */
export class FramesHint {
  @observable accessor isShown: boolean;

  /** Who only makes a post has no frames, and hears of them another time. */
  constructor(flowType: string | undefined) {
    this.isShown = FLOWS.includes(flowType ?? "") && shouldShowFeatureNux(FRAMES_ITEM);
  }

  readonly show = (): void => runInAction(() => void (this.isShown = true));

  readonly close = (): void => {
    this.isShown = false;
    addSeenFeatureNux(FRAMES_ITEM);
  };
}

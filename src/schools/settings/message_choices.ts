import { computed, observableRef, runInAction } from "mobx";
import type { MessagingSetting, MessagingSettingValue } from "../../messaging";

export type MessageChoiceValues = Partial<Record<MessagingSetting, MessagingSettingValue>>;

/** Whom each role may write to: as it is stored, and as somebody has changed it. */
export class MessageChoices {
  @observableRef accessor saved: MessageChoiceValues = {};
  @observableRef accessor edited: MessageChoiceValues = {};

  /** What the service has. Without `edited` all changes are dropped. */
  take(saved: MessageChoiceValues): void {
    runInAction(() => {
      this.saved = saved;
      this.edited = saved;
    });
  }

  choose = (setting: MessagingSetting, value: MessagingSettingValue): void => {
    runInAction(() => (this.edited = { ...this.edited, [setting]: value }));
  };

  @computed get changes(): MessageChoiceValues {
    const { saved, edited } = this;
    const changed = Object.entries(edited).filter(
      ([setting, value]) => saved[setting as MessagingSetting] !== value,
    );
    return Object.fromEntries(changed);
  }

  get changeCount(): number {
    return Object.keys(this.changes).length;
  }
}

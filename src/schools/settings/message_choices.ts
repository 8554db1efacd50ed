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

  /** A try had no answer: what the service has of these, nobody knows. */
  doubt(): void {
    const unknown = Object.keys(this.changes).map((setting) => [setting, undefined]);
    runInAction(() => (this.saved = { ...this.saved, ...Object.fromEntries(unknown) }));
  }

  choose = (setting: MessagingSetting, value: MessagingSettingValue): void => {
    runInAction(() => (this.edited = { ...this.edited, [setting]: value }));
  };

  @computed get changes(): MessageChoiceValues {
    const { saved, edited } = this;
    // What the service doesn't know can't be changed.
    const settings = Object.keys(saved) as MessagingSetting[];
    const changed = settings.filter((setting) => edited[setting] !== saved[setting]);
    return Object.fromEntries(changed.map((setting) => [setting, edited[setting]]));
  }

  get changeCount(): number {
    return Object.keys(this.changes).length;
  }
}

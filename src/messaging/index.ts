// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export { openAuditDateRange } from "./audit/dialogs";
export { MessageFamilyButton, MessagesShortcut, MessagingButton } from "./in_other_screens";
export {
  MessagingSetting,
  schoolMessagingSettingsSections,
  type MessagingSettingSection,
  type MessageChoiceValues,
} from "./school_settings/school_messaging_settings";

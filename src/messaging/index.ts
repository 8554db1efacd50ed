// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing. So it only passes on what other files make.

export { openAuditDateRange } from "./audit/dialogs";
export { MessageFamilyButton, MessagesShortcut, MessagingButton } from "./in_other_screens";
export {
  MessagingSetting,
  schoolMessagingSettingsSections,
  type MessagingSettingSection,
  type MessagingSettingValue,
} from "./school_settings/school_messaging_settings";

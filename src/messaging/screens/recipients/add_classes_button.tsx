import { Button, type ButtonProps } from "../../../design/core/button";
import { Group } from "../../../design/icons/group";
import { t } from "../../../strings";

/** Opens the class chooser, for those who may write to whole classes. */
export function AddClassesButton(props: ButtonProps) {
  if (!props.onClick) return null;
  return (
    <Button
      color="primary"
      startIcon={<Group size={20} />}
      instrument="addClasses"
      testId=":show-directory-button"
      {...props}
    >
      {t("messaging:addGroups")}
    </Button>
  );
}

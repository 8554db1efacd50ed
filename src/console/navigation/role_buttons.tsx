import type { Role } from "../../core/records/account";
import { Button } from "../../design/core/button";
import { useText } from "../../strings";

interface RoleButtonsProps {
  roles: readonly Role[];
  testId: string;
  instrument: string;
  /** They have just appeared, because somebody asked for them. */
  autoFocus?: boolean;
  onChoose: (role: Role) => void;
}

/** The roles of an account to which one can switch. */
export function RoleButtons({ roles, testId, instrument, autoFocus = false, onChoose }: RoleButtonsProps) {
  const t = useText("accountSwitcher");
  return roles.map((role, index) => (
    <Button
      key={role}
      variant="outlined"
      size="small"
      autoFocus={autoFocus && index === 0}
      testId={testId}
      instrument={instrument}
      eventProperties={{ selectedRole: role }}
      onClick={() => onChoose(role)}
    >
      {t(`accountSwitcher:switchRoles.${role}`)}
    </Button>
  ));
}

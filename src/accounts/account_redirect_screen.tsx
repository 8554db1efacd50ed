import { CircularProgress } from "../design/core/circular_progress";
import { Dialog } from "../design/core/dialog";
import { useText } from "../strings";
import type { Role } from "../core/records/account";

interface Props {
  modalOpen: boolean;
  profilePhotoUrl?: string;
  classIconUrl?: string;
  displayName?: string;
  role?: Role;
  className?: string;
}

/** Fills the screen while Kivora becomes that of another account. */
export function AccountRedirectScreen({ modalOpen, ...account }: Props) {
  const t = useText("accountSwitcher");
  const name = account.displayName || account.className;
  return (
    <Dialog open={modalOpen} fullScreen aria-labelledby="account-redirect">
      <h1 id="account-redirect" data-testid=":switching-to-text">
        {name ? t("accountSwitcher:switchingTo", { name }) : t("accountSwitcher:switchingAccounts")}
      </h1>
      <CircularProgress />
    </Dialog>
  );
}

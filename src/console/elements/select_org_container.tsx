/*
 * Lists schools, one of which can be picked. It keeps no choice of its own: a press hands the
 * org_id to the parent, and the row is marked once selectedOrg comes back with that id. While
 * selectedOrg is null or missing, no row is marked.
 */
import type { OrgSummary } from "../../core/records/school";
import { Avatar } from "../../design/core/avatar";
import { List, ListItem, ListItemText } from "../../design/core/list";
import { School } from "../../design/icons/school";
import styles from "./select_org_container.module.css";

interface SelectOrgContainerProps {
  orgsToChooseFrom: readonly Pick<OrgSummary, "org_id" | "name">[];
  /** The id of the chosen school. */
  selectedOrg?: string | null;
  onSelect: (orgId: string) => void;
}

export function SelectOrgContainer({ orgsToChooseFrom, selectedOrg, onSelect }: SelectOrgContainerProps) {
  return (
    <List>
      {orgsToChooseFrom.map(({ org_id, name }) => (
        <ListItem key={org_id} selected={org_id === selectedOrg} onClick={() => onSelect(org_id)}>
          <Avatar className={styles.school}>
            <School />
          </Avatar>
          <ListItemText primary={name} />
        </ListItem>
      ))}
    </List>
  );
}

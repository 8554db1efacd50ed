import { observer } from "mobx-react-lite";
import { useEffect, type ComponentType } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { BackButton } from "../../console/elements/square_buttons";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import styles from "./paged_dialog.module.css";
import type { PagedModel } from "./paged_model";

export interface DialogPage<Model> {
  title: string | ((model: Model) => string);
  Body: ComponentType<{ model: Model }>;
  /** Stays in sight while the body scrolls. */
  Footer?: ComponentType<{ model: Model }>;
  /** What the arrow in the header does. Pages without it have the cross. */
  back?: (model: Model) => void;
  /** At the end of the header: goes on, or saves. */
  EndButton?: ComponentType<{ model: Model }>;
}

interface PagedDialogProps<Page extends string, Model extends PagedModel<Page>> {
  model: Model;
  pages: Record<Page, DialogPage<Model>>;
}

/**
 * The content of a dialog that shows one of several pages:
 *
 *     const PAGES: Record<GroupsPage, DialogPage<GroupsModel>> = {
 *       groupList: { title: "Manage Student Groups", Body: GroupList, Footer: AddGroup },
 *       groupInfo: { title: "Edit Student Group", Body: GroupEditor, back: (groups) => groups.backToList() },
 *     };
 */
function Pages<Page extends string, Model extends PagedModel<Page>>({
  model,
  pages,
}: PagedDialogProps<Page, Model>) {
  const { title, Body, Footer, back, EndButton } = pages[model.page];
  const leave = () => (back ? back(model) : model.leave());
  useEffect(() => model.start() ?? undefined, [model]);
  useEffect(() => model.leaveByEscape(leave));
  return (
    <>
      <ModalHeader
        title={typeof title === "string" ? title : title(model)}
        endButton={EndButton && <EndButton model={model} />}
      >
        {back ? <BackButton onClick={leave} /> : <ExitButton onClick={leave} />}
      </ModalHeader>
      <DialogContent key={model.page} className={styles.body}>
        <Body model={model} />
      </DialogContent>
      {Footer && (
        <DialogActions className={styles.footer}>
          <Footer model={model} />
        </DialogActions>
      )}
    </>
  );
}

export const PagedDialog = observer(Pages) as typeof Pages;

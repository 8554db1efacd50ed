import { observer } from "mobx-react-lite";
import { useEffect, useLayoutEffect, useState, type FunctionComponent, type ReactNode } from "react";
import { stuck } from "../../core/api/stuck";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { useWorkInDialog } from "../../design/dialogs/dialog_around";
import { dropSecondPress } from "../../design/gestures/second_press";
import { ExitButton } from "../elements/exit_button";
import { ModalHeader } from "../elements/modal_header";
import { Show } from "../elements/show";
import { BackButton } from "../elements/square_buttons";
import styles from "./paged_dialog.module.css";
import type { PagedModel } from "./paged_model";

export interface DialogPage<Model> {
  title: string | ((model: Model) => string);
  Body: FunctionComponent<{ model: Model }>;
  /** Stays in sight while the body scrolls. */
  Footer?: FunctionComponent<{ model: Model }>;
  /** What the arrow in the header does. Pages without it have the cross; "none" is for those that leave by themselves. */
  back?: ((model: Model) => void) | "none";
  /** The dialog began here, so there is nowhere to go back to: the cross takes the place of the arrow. */
  isFirst?: (model: Model) => boolean;
  /** At the end of the header: goes on, or saves. */
  EndButton?: FunctionComponent<{ model: Model }>;
}

// oxlint-disable-next-line typescript/no-explicit-any -- whatever the dialog answers
type AnyModel<Page extends string> = PagedModel<Page, any>;

interface PagedDialogProps<Page extends string, Model extends AnyModel<Page>> {
  model: Model;
  pages: Record<Page, DialogPage<Model>>;
  /** Of the cross or arrow. */
  leaveTestId?: string;
}

/**
 * The content of a dialog that shows one of several pages:
 *
 *     const PAGES: Record<GroupsPage, DialogPage<GroupsModel>> = {
 *       groupList: { title: "Manage Student Groups", Body: GroupList, Footer: AddGroup },
 *       groupInfo: { title: "Edit Student Group", Body: GroupEditor, back: (groups) => groups.backToList() },
 *     };
 */
function Pages<Page extends string, Model extends AnyModel<Page>>({
  model,
  pages,
  leaveTestId: testId,
}: PagedDialogProps<Page, Model>) {
  const { title, Body, Footer, EndButton, isFirst, ...page } = pages[model.page];
  const isBusy = model.isBusy || (page.back === "none" && !EndButton);
  useWorkInDialog(isBusy);
  // Whoever waits for what is stuck may leave, also where the arrow saves.
  const back = isFirst?.(model) || (isBusy && stuck.count > 0) ? undefined : page.back;
  const leave = () => {
    if (!back) model.leave();
    else if (back !== "none") back(model);
  };
  useEffect(() => model.start() ?? undefined, [model]);
  useEffect(() => model.dialog.askWhile(() => model.holdsWork), [model]);
  useEffect(() => model.leaveByEscape(leave));
  // The buttons of the next page come up under the pointer.
  useLayoutEffect(() => dropSecondPress, [model.page]);
  return (
    <>
      <ModalHeader
        title={typeof title === "string" ? title : title(model)}
        endButton={
          <>
            {model.isBusy && <CircularProgress size={24} aria-label="Loading" />}
            {EndButton && <EndButton model={model} />}
          </>
        }
      >
        {!back && <ExitButton testId={testId} onClick={leave} />}
        {back && back !== "none" && <BackButton testId={testId} onClick={leave} />}
      </ModalHeader>
      <DialogContent key={model.page} aria-busy={model.isBusy || undefined} className={styles.body}>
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

/**
 * The content of a dialog that is all pages, for `dialog` of `open_dialog`:
 *
 *     export default pagedDialog(PAGES, ({ dialog, classId }: Inputs) => new StudentGroups(dialog, classId));
 */
export function pagedDialog<Page extends string, Model extends AnyModel<Page>, Props extends object>(
  pages: Record<Page, DialogPage<Model>>,
  begin: (props: Props) => Model,
) {
  return function PagedContent(props: Props) {
    const [model] = useState(() => begin(props));
    return <PagedDialog model={model} pages={pages} />;
  };
}

/** For a page that still comes, or that waits for the service. */
export function Waiting({ children }: { children?: ReactNode }) {
  return (
    <output className={styles.waiting}>
      <CircularProgress size={48} aria-label={children ? undefined : "Loading"} />
      {children}
    </output>
  );
}

/** The body of a page that `openAfter` shows. */
export const WaitingPage = observer(function WaitingPage({
  model,
}: {
  model: Pick<AnyModel<never>, "awaited">;
}) {
  return model.awaited && <Show loaded={model.awaited}>{() => null}</Show>;
});

interface PicturedProps {
  picture: string;
  heading?: string;
  children: ReactNode;
}

/** A few words below a picture, for a page that has nothing else to show. */
export function Pictured({ picture, heading, children }: PicturedProps) {
  return (
    <div className={styles.pictured}>
      {heading && <h3>{heading}</h3>}
      <img src={picture} alt="" />
      {children}
    </div>
  );
}

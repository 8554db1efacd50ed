/*
 * Draws the activity library: a bar, tabs, one iframe holding the library's pages, and native
 * views laid over it for details, editing and presenting. The LibraryController holds the state,
 * and the components here are observers that read it and hand its methods down as callbacks. While
 * the screen is mounted, messages from the pages are answered through answerPages, and their
 * actions may change the same controller or libraryNews. The iframe stays mounted under the other
 * views, so returning to the library finds its page as it was left.
 */
import { observer } from "mobx-react-lite";
import { useLayoutEffect } from "react";
import { NotificationBar } from "../../console/elements/notification_bar";
import { TryAgain } from "../../console/elements/try_again";
import { trackingService } from "../../console/tracking/tracking_service";
import { defineScreen } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { LONGEST_INSTRUCTIONS } from "../../core/records/creation_limits";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { openPublishing } from "../dialogs";
import { ActivityDetails, ActivityEditor, PresentActivity } from "../parts";
import { libraryFrame } from "./frame";
import { LibraryBar } from "./library_bar";
import { LibraryController } from "./library_controller";
import styles from "./library_screen.module.css";
import { LibraryTabs } from "./library_tabs";
import { answerPages } from "./messages";
import { libraryNews } from "./news";
import { openCollectionPicker } from "./page_menus";
import { assign } from "./sharing";

type Props = { controller: LibraryController };

export default defineScreen(
  LibraryController,
  observer(function LibraryScreen({ controller }: Props) {
    const { view, presentation, isFrameLoading, hasFailed, frame } = controller;
    // True for any view but "library" and also during a presentation. In the "details" view, for
    // instance, the iframe is still in the document but inert, so it takes neither focus nor
    // clicks. While a page is merely loading, the frame gets the covered style without becoming
    // inert.
    const isCovered = view !== "library" || presentation.shown !== undefined;
    // answerPages returns its own undo function, which React runs on unmount and before the effect
    // runs again for another controller. That order matters: the undo deletes the window handler,
    // so it must come before the new handler is set. As a layout effect, this runs synchronously
    // within the commit, before the browser paints.
    useLayoutEffect(() => answerPages(controller), [controller]);
    // Whatever cover() returns serves as the cleanup, run when isCovered turns false or the screen
    // unmounts. Moving from details to the editor leaves isCovered true, so the effect does not
    // run again.
    useLayoutEffect(() => (isCovered ? libraryFrame.cover() : undefined), [isCovered]);
    // Until there is a frame, an empty div with the tabs' class stands in for the tabs. The iframe
    // is keyed by frame.number, so a new number makes React build a new iframe and load it afresh
    // even when frame.path is unchanged.
    return (
      <div className={styles.screen} id="js-library-v2-container">
        {!presentation.shown && view !== "editor" && (
          <>
            <LibraryBar onBack={controller.goBack} onExit={controller.exit} hidesBack={controller.isAtHome} />
            {frame ? <LibraryTabs goToPage={controller.goToPage} /> : <div className={styles.tabs} />}
          </>
        )}
        <div className={styles.content}>
          {view === "library" &&
            (hasFailed ? <TryAgain onClick={controller.tryAgain} /> : isFrameLoading && <Waiting />)}
          {view === "details" && !presentation.shown && <Details controller={controller} />}
          {/* Once for all views: unmounted, it would lose its page. */}
          <div
            id="kv-library-v2-iframe-wrapper"
            className={joinClasses(styles.frame, (isCovered || isFrameLoading) && styles.covered)}
            inert={isCovered}
          >
            {frame && (
              <iframe
                key={frame.number}
                id="js-library-v2-iframe"
                title="Activities"
                ref={libraryFrame.attach}
                src={frame.path}
                onLoad={controller.followFrame}
              />
            )}
          </div>
          {controller.editing && (
            <ActivityEditor
              key={controller.editing.activity.prompt_id}
              activity={controller.editing.activity}
              title="Edit Activity"
              longestInstructions={LONGEST_INSTRUCTIONS}
              classId={controller.classId}
              orgId={accountStore.getUserOrgId()}
              onSaved={controller.takeEdited}
              onBack={controller.cancelEditing}
            />
          )}
          {presentation.shown && (
            <PresentActivity presented={presentation.shown} onClose={presentation.goBack} />
          )}
        </div>
        <News controller={controller} />
      </div>
    );
  }),
  { frame: ({ windowTitle }) => ({ fillsWindow: true, windowTitle }) },
);

function Waiting() {
  return <CircularProgress size={56} aria-label="Loading" className={styles.waiting} />;
}

const Details = observer(function Details({ controller }: Props) {
  const { details, isLoadingDetails, hasFailed } = controller;
  // Failure is tested first, because after a failed load details may be missing as well, and the
  // next line would then show the spinner with no way to retry.
  if (hasFailed) return <TryAgain onClick={controller.tryAgain} />;
  // Details still held from an earlier activity are hidden while others load, so nobody acts on
  // the wrong one.
  if (!details || isLoadingDetails) return <Waiting />;
  // The key on prompt_id gives another activity a fresh ActivityDetails, with no local state
  // carried over from the previous one.
  return (
    <section className={styles.details}>
      <ActivityDetails
        key={details.prompt_id}
        activity={details}
        classId={controller.classId}
        relatedActivitiesUrl={controller.relatedActivitiesUrl}
        onEdit={controller.edit}
        onPresent={controller.presentation.present}
        onAssign={assign}
        onBack={controller.goBack}
        onSaved={controller.takeSaved}
        openCollectionPicker={(promptId) => void openCollectionPicker(controller, promptId)}
        goToPage={controller.goToPage}
      />
      {details.can_show_contribute_banner && (
        <div className={styles.contribute}>
          <NotificationBar
            color="primary"
            buttonText="Contribute"
            onClick={() => {
              trackingService.trackCustomPageView("/prompt/clicked_contribute_banner");
              // The dialog's result arrives later as a promise. Only a truthy result, the changed
              // activity, replaces the details; a falsy one leaves them as they are.
              void openPublishing({ activity: details, place: "community" }).result.then(
                (changed) => changed && controller.changeDetails(changed),
              );
            }}
          >
            Contribute {details.name} to Community Library
          </NotificationBar>
        </div>
      )}
    </section>
  );
});

/** What was just done, with the next step. A press anywhere on it takes that. */
const News = observer(function News({ controller }: Props) {
  const isNarrow = useMediaQuery("(width < 768px)");
  const { deed } = libraryNews;
  // The deed is cleared by libraryNews.hide, either from its timer after 20 seconds or from an
  // action such as a removal. This observer then renders nothing.
  if (!deed) return null;
  // Both branches give the text, the button's label and what a press does, in that order; "as
  // const" keeps them typed as a tuple. A collection named Fractions gives "Added to Fractions"
  // with "View Collection", which opens that collection's page in the library.
  const [words, next, run] =
    deed.kind === "saved"
      ? ([
          isNarrow ? `Saved ${deed.activity.name}` : `${deed.activity.name} saved to My Library`,
          "Assign to Class",
          () => assign(deed.activity),
        ] as const)
      : ([
          `Added to ${deed.collection.name}`,
          "View Collection",
          () =>
            controller.goToPage(`pages/activity_library/collection/${deed.collection.prompt_collection_id}`),
        ] as const);
  // An output element has the implicit role "status", a polite live region for assistive
  // technology.
  return (
    <output className={styles.news}>
      <NotificationBar color="action" buttonText={next} onClick={run}>
        {words}
      </NotificationBar>
    </output>
  );
});

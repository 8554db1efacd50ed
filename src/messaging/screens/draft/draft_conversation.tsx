/*
 * Lets somebody choose the recipients of the draft `draftId` and then write to them. `isSearching`
 * says that the recipient field has the focus, `isWriting` that the composer has it, and taking up
 * one of them clears the flag of the other. Under the recipient field stand the suggestions, until
 * they are confirmed or turn out to be none, and after that the composer. The recipients live in
 * `draft`, which the field, the suggestions, the class chooser and the composer share, so none of
 * them has to hand its choice on to the next.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useMemo, useRef, useState } from "react";
import { deviceInfo } from "../../../core/environment/device_info";
import { useLocation } from "../../../core/routing/router";
import { joinClasses } from "../../../design/core/join_classes";
import { Announcement } from "../../../design/icons/announcement";
import { Messages } from "../../../design/icons/messages";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { ClassChooserDialog } from "../../audiences/class_chooser_dialog";
import { coteachersOf, type ClassRoleKey } from "../../audiences/class_role_key";
import { draftRecipients } from "../../people/draft_recipients";
import { takeMadePost } from "../attachment/post_editor";
import { ConversationContext } from "../conversation/conversation_context";
import { roomForKeyboard } from "../frame/above_keyboard";
import { openAbove, openMessageInfo, stepBack } from "../frame/menu_route";
import { hasRoomForMore } from "../frame/room_for_more";
import { draftTitle } from "../list/draft_conversation_list_item";
import { canCreateAnnouncement, hasReplyEducation } from "../list/may_begin";
import { RecipientSearchInput } from "../recipients/recipient_search_input";
import { SuggestedRecipients, suggestsRecipients } from "../recipients/suggested_recipients";
import { DraftComposer } from "./draft_composer";
import styles from "./draft_conversation.module.css";
import { DraftDescription } from "./draft_description";

interface DraftConversationProps {
  draftId: string;
  goToConversation: (id: string) => void;
}

/** A new conversation or announcement: first to whom, then what. */
export const DraftConversation = observer(function DraftConversation({
  draftId,
  goToConversation,
}: DraftConversationProps) {
  // Recipients belong to the id and not to this component: with another `draftId` the same screen
  // shows those of the other draft, while the local flags below keep their values.
  const draft = draftRecipients.of(draftId);
  const { isClosedToGroup } = draft;
  const isWidescreen = useIsWidescreen();
  const { pathname } = useLocation();
  // A copy of what stands in the recipient field, kept up here because it decides whether anything
  // is drawn below that field.
  const [searchText, setSearchText] = useState("");
  const [isSearching, setSearching] = useState(false);
  const [isWriting, setWriting] = useState(false);
  /** Decided once: who empties the message doesn't want to choose recipients again. */
  const [hasSuggestions, setSuggestions] = useState(() => suggestsRecipients(draft));
  // Matters only while `hasSuggestions` is true. A confirmed choice or a post just made sets it,
  // and only the recipient field's focus handler takes it back.
  const [isConfirmed, setConfirmed] = useState(false);
  // Stays null on narrow screens and in low windows, where the heading isn't drawn. Focusing it
  // then does nothing.
  const title = useRef<HTMLHeadingElement>(null);
  const top = useRef<HTMLDivElement>(null);
  // The field for recipients would cover them. From here Tab leads to both, past the list of conversations.
  useEffect(() => {
    // The heading has `tabIndex={-1}`, so it takes the focus from here but is no stop for Tab. The
    // recipient field's `autoFocus` is the opposite of this condition, so the two don't compete
    // for the focus on opening.
    if (hasSuggestions) title.current?.focus();
  }, [hasSuggestions]);
  useEffect(() => {
    // They had chosen the recipients before they went to make a post.
    if (takeMadePost(draftId)) setConfirmed(true);
  }, [draftId]);

  // The address alone holds whether the class chooser is open, so Back closes it. Only the end of
  // the path counts: "/c/x/groups" and "/c/x/groups/" open it, "/c/x/groups/y" doesn't.
  const isChoosingClasses = /\/groups\/?$/.test(pathname);
  const openClasses = () => openAbove("groups");
  // Classes and coteachers go into the draft first, then the step back takes "groups" off the
  // address, which closes the dialog. The coteachers come from the keys just chosen, not from
  // classes that the draft had before.
  const addClasses = (keys: ClassRoleKey[], addCoteachers: boolean) => {
    draft.addClassRoleKeys(keys);
    if (addCoteachers) draft.addPeople(coteachersOf(keys));
    void stepBack();
  };
  // Stays the same object until `goToConversation` changes. Built anew with each render, it would
  // redraw all that reads the context at every letter typed into the recipient field.
  const context = useMemo(
    () => ({ isReadOnly: false, goToConversation, showMessageInfo: openMessageInfo }),
    [goToConversation],
  );
  // Needs both a narrow screen and touch. Then the search takes the whole screen: as long as it
  // has text, neither suggestions nor composer are drawn. A wide tablet keeps them below the
  // field.
  const isFullScreen = !isWidescreen && deviceInfo.isTouchEnabled;
  return (
    <ConversationContext value={context}>
      <div className={styles.draft} style={roomForKeyboard()} data-testid=":msg-draft-conversation-container">
        <div
          ref={top}
          className={joinClasses(styles.top, isWriting && !isSearching && styles.givesRoom)}
          hidden={isWriting && !isSearching && !hasRoomForMore()}
        >
          {isWidescreen && hasRoomForMore() && (
            <h2 ref={title} tabIndex={-1} className={styles.title}>
              {isClosedToGroup ? <Announcement /> : <Messages />}
              {draftTitle(draftId)}
            </h2>
          )}
          {hasReplyEducation() && hasRoomForMore() && <DraftDescription isAnnouncement={isClosedToGroup} />}
          <RecipientSearchInput
            autoFocus={!hasSuggestions}
            draft={draft}
            openAddClassesDialog={canCreateAnnouncement() ? openClasses : undefined}
            isClosedToGroup={isClosedToGroup}
            open={!isWriting}
            fullScreen={isFullScreen}
            isAutocompleteFocused={isSearching}
            setAutocompleteFocused={setSearching}
            onChangeSearchText={setSearchText}
            onSearchTextFieldFocus={() => {
              // Opens the recipient field again, whose `open` is the opposite of `isWriting`, and
              // shows the top part if it was hidden for want of room.
              setWriting(false);
              // On narrow screens a draft without content returns to its suggestions, if it has
              // any. With content the composer stays, so that what is written doesn't give way to
              // the list.
              if (!isWidescreen && !draft.hasContent) setConfirmed(false);
            }}
          />
        </div>
        {searchText && isFullScreen ? null : hasSuggestions && !isConfirmed ? (
          <SuggestedRecipients
            draft={draft}
            onConfirm={() => setConfirmed(true)}
            onNoSuggestedRecipient={() => setSuggestions(false)}
          />
        ) : (
          <DraftComposer
            draft={draft}
            isUpdatingRecipients={Boolean(searchText) && isSearching}
            goToConversation={goToConversation}
            editRecipients={() => top.current?.querySelector("input")?.focus()}
            onFocusChange={(isFocused) => {
              // Runs for gaining and for losing the focus, so leaving the composer also brings
              // back what had made room for it.
              setWriting(isFocused);
              // Only on gaining the focus. When the composer loses it, the recipient field may be
              // what has just taken it, and clearing the flag then would end that search.
              if (isFocused) setSearching(false);
            }}
          />
        )}
        <ClassChooserDialog
          isOpen={isChoosingClasses}
          isClosedConversation={isClosedToGroup}
          onChooseClasses={addClasses}
          onClose={() => void stepBack()}
        />
      </div>
    </ConversationContext>
  );
});

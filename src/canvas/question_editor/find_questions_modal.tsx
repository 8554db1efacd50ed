/*
 * Lets a teacher look for questions on a topic and take one over. A search starts from the text
 * field or from a suggested topic; both go through search, which clears the last outcome, sends
 * the topic and stores either the reply or the error message. What appears below the field follows
 * from that state alone. Taking a question hands it to onUpdate and then closes the modal.
 */
import { useState } from "react";
import type { ApiError, UiText } from "../../core/api/api_error";
import { getAsUser } from "../../core/api/request_as_user";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { Activities } from "../../design/icons/activities";
import { Search } from "../../design/icons/search";
import { StringTrans, useText } from "../../strings";
import { SettingsModal } from "../object_settings/settings_modal";
import styles from "./question_editor.module.css";
import { SuggestedQuestionCard, type SuggestedQuestion } from "./suggested_question_card";

interface QuestionSuggestionsReply {
  /** Stands above the questions. */
  chitchat?: string;
  /**
   * Each questionText is the key of its card, so the texts in one reply have to differ.
   */
  questions: SuggestedQuestion[];
  topicSuggestions?: string[];
}

interface Props {
  onClose: () => void;
  /** The question that was taken. */
  onUpdate: (question: SuggestedQuestion) => void;
}

/** Asks the service for questions on a topic. */
export function FindQuestionsModal({ onClose, onUpdate }: Props) {
  const t = useText("formativeAssessment");
  const [topic, setTopic] = useState("");
  // Undefined before the first search, while one is waiting and after a failure; the lists then
  // fall back to empty ones.
  const [reply, setReply] = useState<QuestionSuggestionsReply>();
  const [error, setError] = useState<UiText>();
  const searching = useOneAtATime();

  // Gets the topic as an argument, because a suggested topic is searched before setTopic could
  // bring it into state. What was typed arrives trimmed, so a field with nothing but spaces gives
  // an empty string and ends here without a request.
  const search = async (wanted: string) => {
    if (!wanted) return;
    await searching.run(async () => {
      // Matters for a clicked suggestion: the field then shows what is being searched for.
      setTopic(wanted);
      // The old questions go before the request starts, so none of them can be added as if it
      // belonged to the new topic.
      setReply(undefined);
      setError(undefined);
      try {
        setReply(await getAsUser("/api/prompt/generate_question", { topic: wanted }));
      } catch (failure) {
        setError((failure as ApiError).uiMessage);
      }
    });
  };

  const { chitchat, questions = [], topicSuggestions = [] } = reply ?? {};
  return (
    <SettingsModal open p={3} title={t("formativeAssessment:findQuestionsModalTitle")} onClose={onClose}>
      <div className={styles.finder}>
        <Activities size={64} className={joinClasses(styles.lamp, searching.isBusy && styles.searching)} />
        <TextField
          fullWidth
          autoFocus
          testId=":find-questions-input"
          aria-label={t("formativeAssessment:findQuestionsSearchLabel")}
          placeholder={t("formativeAssessment:findQuestionsSearchPlaceholder")}
          maxLength={100}
          enterKeyHint="search"
          value={topic}
          onChange={({ target }) => setTopic(target.value)}
          onKeyDown={({ key }) => {
            if (key === "Enter") void search(topic.trim());
          }}
          endAdornment={
            <IconButton
              size="small"
              testId=":find-questions-search"
              aria-label={t("formativeAssessment:findQuestionsSearchButton")}
              onClick={() => void search(topic.trim())}
            >
              <Search />
            </IconButton>
          }
        />
        <div aria-live="polite" className={styles.found}>
          {chitchat && <h3>{chitchat}</h3>}
          {error && <StringTrans localizationKey={error} />}
        </div>
        {questions.map((question) => (
          <SuggestedQuestionCard
            key={question.questionText}
            question={question}
            onAdd={() => {
              // The question goes out first, because in the question editor onClose takes this
              // modal off the page.
              onUpdate(question);
              onClose();
            }}
          />
        ))}
        {topicSuggestions.length > 0 && (
          <div className={styles.topics}>
            <p>{t("formativeAssessment:findQuestionsSuggestedTopics")}</p>
            {topicSuggestions.map((suggestion) => (
              <Button
                key={suggestion}
                variant="outlined"
                testId=":suggested-topic"
                onClick={() => void search(suggestion)}
              >
                {suggestion}
              </Button>
            ))}
          </div>
        )}
      </div>
    </SettingsModal>
  );
}

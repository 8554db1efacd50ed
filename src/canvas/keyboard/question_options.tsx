/*
 * Renders real buttons for the answers of the question widgets among the given objects. A click
 * goes to the widget, which also supplies the question, the chosen answers and the place of an
 * option. The only state kept here is which option has the focus, and an outline is drawn at its
 * place.
 */
import type { FabricObject } from "fabric";
import { useState, type RefObject } from "react";
import { ButtonGroup, type ActionButtonRefs } from "../object_buttons/button_group";
import { ObjectBorder } from "../object_buttons/object_border";
import { objectKey } from "../object_buttons/object_key";
import type { KivoraQuestionWidget } from "../questions/question_widget";
import { isQuestionWidget } from "../questions/question_object_types";
import styles from "./keyboard.module.css";

interface Props {
  objects: readonly FabricObject[];
  buttonRefs: RefObject<ActionButtonRefs>;
}

/** The canvas only draws the options of its questions: these buttons are for keys and for those who hear the page. */
export function QuestionOptions({ objects, buttonRefs }: Props) {
  return objects.filter(isQuestionWidget).map((object) => (
    <ButtonGroup key={objectKey(object)} object={object} buttonRefs={buttonRefs}>
      <Options widget={object as KivoraQuestionWidget} />
    </ButtonGroup>
  ));
}

/**
 * `aria-disabled`, unlike `disabled`, leaves the buttons focusable while the store takes no
 * answers.
 */
function Options({ widget }: { widget: KivoraQuestionWidget }) {
  // Holds the option's text, which also serves as its key.
  const [focused, setFocused] = useState<string>();
  const { _question: question, _chosenResponses: chosen, _questions: store } = widget;
  // The place comes as shares, which the style below turns into percentages: 0.25 becomes "25%".
  // Without a focused option there is no place and so no outline.
  const place = focused === undefined ? undefined : widget.placeOf(focused);
  return (
    <ObjectBorder fabricObject={widget} hideBorder className={styles.outline}>
      <fieldset aria-label={question?.questionText} className={styles.spoken}>
        {question?.responseOptions.map((option) => (
          <button
            key={option}
            type="button"
            data-testid=":question-option"
            // The canvas decides when Tab reaches it.
            tabIndex={-1}
            aria-pressed={chosen.includes(option)}
            aria-disabled={!store.takesAnswers}
            onFocus={() => setFocused(option)}
            onBlur={() => setFocused(undefined)}
            onClick={() => widget._selectResponseOption(option)}
          >
            {option}
          </button>
        ))}
      </fieldset>
      {place && (
        <div
          className={styles.option}
          style={Object.fromEntries(Object.entries(place).map(([side, share]) => [side, `${100 * share}%`]))}
        />
      )}
    </ObjectBorder>
  );
}

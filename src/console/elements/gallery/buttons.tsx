import { useState } from "react";
import { States } from "../../../design/gallery/states";
import { Add } from "../../../design/icons/add";
import { Delete } from "../../../design/icons/delete";
import { CircleButton } from "../circle_button";
import { ExitButton } from "../exit_button";
import { SaveAsDraftButton } from "../save_as_draft_button";
import { BackButton, CheckButton, NextButton } from "../square_buttons";
import { TextButton } from "../text_button";

const SIZES = ["small", "medium", "large", "x-large"] as const;
const TEXT_SIZES = ["xsmall", "tiny", "small", "medium", "large", "x-large"] as const;
const TEXT_COLORS = ["primary", "secondary", "action", "danger", "white", "whiteBold", "orange"] as const;
const CIRCLE_COLORS = ["primary", "secondary", "action", "danger"] as const;

const nothing = () => {};

export function Buttons() {
  const [pressed, setPressed] = useState("");
  const press = (name: string) => () => setPressed(name);
  return (
    <>
      <output data-testid="pressed">{pressed}</output>
      <States of="BackButton">
        {SIZES.map((size) => (
          <BackButton key={size} size={size} onClick={press("back")} />
        ))}
        <BackButton looksDisabledButPressable aria-label="Faded back" onClick={press("faded back")} />
      </States>
      <States of="CheckButton">
        {SIZES.map((size) => (
          <CheckButton key={size} size={size} onClick={press("check")} />
        ))}
        <CheckButton disabled aria-label="Not yet" onClick={press("disabled check")} />
      </States>
      <States of="NextButton">
        {SIZES.map((size) => (
          <NextButton key={size} size={size} onClick={press("next")} />
        ))}
        <NextButton disabled onClick={press("disabled next")} />
      </States>
      <States of="ExitButton">
        {SIZES.map((size) => (
          <ExitButton key={size} size={size} onClick={press("exit")} />
        ))}
      </States>
      <States of="TextButton">
        {TEXT_COLORS.map((color) => (
          <TextButton key={color} color={color} onClick={press(color)}>
            {color}
          </TextButton>
        ))}
        {TEXT_COLORS.map((color) => (
          <TextButton key={color} color={color} disabled>
            {color}
          </TextButton>
        ))}
        {TEXT_SIZES.map((size) => (
          <TextButton key={size} size={size} onClick={press(size)}>
            {size}
          </TextButton>
        ))}
      </States>
      <States of="CircleButton">
        {CIRCLE_COLORS.map((color) => (
          <CircleButton key={color} color={color} aria-label="Add" onClick={press(color)}>
            <Add />
          </CircleButton>
        ))}
        {CIRCLE_COLORS.map((color) => (
          <CircleButton key={color} color={color} aria-label="Delete" disabled>
            <Delete />
          </CircleButton>
        ))}
        <CircleButton size="small" aria-label="Add">
          <Add size={20} />
        </CircleButton>
        <CircleButton size="large" aria-label="Add">
          <Add />
        </CircleButton>
      </States>
      <States of="SaveAsDraftButton">
        <SaveAsDraftButton onClick={nothing} />
        <SaveAsDraftButton onClick={nothing} disabled />
        <SaveAsDraftButton onClick={nothing} size="small" />
      </States>
    </>
  );
}

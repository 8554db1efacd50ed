/*
 * Lays out the console's buttons side by side in their sizes, colours and states, in one States
 * group for each kind or related pair. Most samples write a name into the output at the top when
 * pressed, so that one can see, or a test can read, which handler ran. The ImageButtons instead
 * share one active index and behave like a choice among four. The arrays above the component drive
 * the repeated samples, and special cases such as faded or disabled buttons are written out
 * singly.
 */
import { useState } from "react";
import { States } from "../../../design/gallery/states";
import { Add } from "../../../design/icons/add";
import { Delete } from "../../../design/icons/delete";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { CircleButton } from "../circle_button";
import { ExitButton } from "../exit_button";
import { PictureButton } from "../picture_button";
import { ImageButton } from "../image_button";
import { SaveAsDraftButton } from "../save_as_draft_button";
import { BackButton, CheckButton, DismissButton, NextButton } from "../square_buttons";
import { StatusBarBtn } from "../status_bar_btn";
import { TextButton } from "../text_button";

/**
 * The order matters to the ImageButtons, whose active one is found by its index here. They also
 * show the first letter of each size as a capital, so "x-large" becomes "X". Without "as const"
 * the entries would be plain strings, which a size prop made of fixed words doesn't accept.
 */
const SIZES = ["small", "medium", "large", "x-large"] as const;
/**
 * For TextButton alone, which has two sizes below "small". Each size is at once the label, the key
 * and the name written on a press.
 */
const TEXT_SIZES = ["xsmall", "tiny", "small", "medium", "large", "x-large"] as const;
/**
 * Gone through twice, first for buttons that answer and then for disabled ones, which get no
 * handler. The keys may repeat, since each mapped list has its own.
 */
const TEXT_COLORS = ["primary", "secondary", "action", "danger", "white", "whiteBold", "orange"] as const;
/**
 * Repeats the colours that CircleButton accepts. One added there doesn't show up here until it is
 * listed too.
 */
const CIRCLE_COLORS = ["primary", "secondary", "action", "danger"] as const;

/**
 * For samples that need a handler but report nothing: pressing them leaves the last name in the
 * output as it was.
 */
const nothing = () => {};

/**
 * The onClick given to each ExitButton takes the place of its usual one, so pressing it here
 * writes "exit" instead of leaving a dialog.
 */
export function Buttons() {
  // Holds the last name only, so pressing the same button twice looks like pressing it once.
  // Disabled samples have names of their own, such as "disabled check", which would appear here if
  // one of them still answered.
  const [pressed, setPressed] = useState("");
  // An index into SIZES, so "medium" is active at first. Pressing "large" sets it to 2, which
  // makes "medium" inactive in the same step: with a single number, two can't be active together.
  const [active, setActive] = useState(1);
  // Called while drawing, it returns the handler that sets the name later; calling setPressed
  // directly in its place would change the state during drawing. All sizes of one kind share a
  // name, so any of the four BackButtons from SIZES writes "back".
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
      <States of="DismissButton, ExitButton">
        {SIZES.map((size) => (
          <DismissButton key={size} size={size} onClick={press("dismiss")} />
        ))}
        <DismissButton looksDisabledButPressable onClick={press("faded dismiss")} />
        <span style={{ background: "#333", padding: 8 }}>
          <DismissButton color="white" onClick={press("dismiss")} />
        </span>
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
      <States of="ImageButton">
        {SIZES.map((size, index) => (
          <ImageButton
            key={size}
            size={size}
            color="#437657"
            isActive={index === active}
            onClick={() => setActive(index)}
          >
            {size[0]!.toUpperCase()}
          </ImageButton>
        ))}
        <ImageButton disabled>X</ImageButton>
      </States>
      <States of="PictureButton">
        <PictureButton
          label="Add Post"
          iconUrl={IMAGE_PATHS.plus_button}
          iconHoverUrl={IMAGE_PATHS.draft_circle}
          onClick={nothing}
        />
        <PictureButton size="large" label="Add" iconUrl={IMAGE_PATHS.plus_button} onClick={nothing} />
      </States>
      <States of="SaveAsDraftButton, StatusBarBtn">
        <SaveAsDraftButton onClick={nothing} />
        <SaveAsDraftButton onClick={nothing} disabled />
        <SaveAsDraftButton onClick={nothing} size="small" />
        <StatusBarBtn btnText="Delete" color="red" onClick={nothing} />
        <StatusBarBtn btnText="Edit Draft" color="orange" onClick={nothing} />
        <StatusBarBtn
          btnText="Reschedule"
          color="blue"
          imageButtonSrc={IMAGE_PATHS.calendar}
          imageButtonHoverSrc={IMAGE_PATHS.flip_camera_white}
          onClick={nothing}
        />
        <StatusBarBtn btnText="Unarchive" onClick={nothing} />
      </States>
    </>
  );
}

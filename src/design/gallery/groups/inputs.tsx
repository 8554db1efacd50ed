/*
 * Shows the form inputs with a little live state, so that they can be tried and not only looked
 * at. The choices live in the one component below: pickers, size buttons and file button write to
 * it through their callbacks, and the next render passes the values back. An output at the top
 * spells out the chosen date and time as text. Examples that need no answer get a handler that
 * does nothing.
 */
import { useState } from "react";
import { Text } from "../../kit/text";
import { ButtonSelect, ButtonSelectOption } from "../../inputs/button_select";
import { ClickableTooltip } from "../../inputs/clickable_tooltip";
import { Countdown } from "../../inputs/countdown";
import { DatePicker, KeyboardDatePicker } from "../../inputs/date_pickers";
import { FileInputButton } from "../../inputs/file_input_button";
import { ToolTextButton } from "../../kit/tool_text_button";
import { MoreOptionsMenu, type MoreOptionsMenuAction } from "../../inputs/more_options_menu";
import { TextFieldButton } from "../../inputs/text_field_button";
import { TimePickerDropdown } from "../../inputs/time_picker_dropdown";
import { ImageAssets } from "../../pictures/image_assets";
import { Colors } from "../../theme/colors";
import { States } from "../states";

/**
 * Fills the callbacks whose result the page doesn't use. Those pickers also get a fixed null
 * value, so they stay empty whatever happens.
 */
const nothing = () => {};

/**
 * Both menus below share this list, so they differ in their button icon alone. The "line" entry
 * has neither a handler nor an icon, unlike the entries that can be chosen.
 */
const actions: MoreOptionsMenuAction[] = [
  { title: "Edit Post", onClick: nothing, iconName: "Settings" },
  { title: "Pin to Top", onClick: nothing, iconName: "AddRounded" },
  { title: "line" },
  { title: "Delete Post", onClick: nothing, iconName: "ClearRounded", isDangerAction: true },
];

/**
 * The pickers and the size buttons are controlled: they get their value from the state here, and a
 * choice shows once the setter has caused another render.
 */
export default function Inputs() {
  // Shared by the first two date pickers, so a date chosen in one turns up in the other. Null
  // stands for no choice yet, which the output prints as "no date".
  const [date, setDate] = useState<Date | null>(null);
  // A full Date, although the output prints just its time of day. It is kept apart from the date
  // above: choosing one leaves the other as it was.
  const [time, setTime] = useState<Date | null>(null);
  // Starts at the middle one of the options 1, 2 and 3. Each dot is eight times its value wide, so
  // the option chosen at first holds a dot of 16 pixels.
  const [size, setSize] = useState(2);
  // Keeps the name of the chosen file and not the file itself. The empty string at the start
  // renders as nothing beside the button.
  const [file, setFile] = useState("");
  // Until something is chosen the output reads "no date, no time"; the optional calls give
  // undefined for null, and the fallback text steps in.
  return (
    <>
      <output data-testid="values">{`${date?.toDateString() ?? "no date"}, ${time?.toTimeString() ?? "no time"}`}</output>
      <States of="DatePicker, KeyboardDatePicker">
        <DatePicker
          label="Date"
          value={date}
          onChange={setDate}
          emptyLabel="Select Date"
          disablePast
          testId=":date"
        />
        <KeyboardDatePicker label="End date" value={date} onChange={setDate} testId=":typed-date" />
        <DatePicker label="Not yet" value={null} onChange={nothing} emptyLabel="Select Date" disabled />
      </States>
      <States of="TimePickerDropdown">
        <div style={{ width: 220 }}>
          <TimePickerDropdown
            time={time}
            onChange={setTime}
            timeIncrement={30}
            trackingPrefix="example"
            showTimeIcon
            testId=":time"
          />
        </div>
        <div style={{ width: 220 }}>
          <TimePickerDropdown
            time={null}
            onChange={nothing}
            timeIncrement={60}
            trackingPrefix="example"
            disabled
          />
        </div>
      </States>
      <States of="TextFieldButton, FileInputButton">
        <TextFieldButton label="Date range" value="Oct 1 – Oct 14" readOnly onClick={nothing} />
        <FileInputButton
          acceptFormats={[".webvtt", "text/vtt"]}
          onSelectFile={({ name }) => setFile(name)}
          variant="outlined"
        >
          Choose captions
        </FileInputButton>
        {file}
      </States>
      <States of="ToolTextButton, ButtonSelect">
        <ToolTextButton
          testID=":photo-example"
          onPress={nothing}
          imageSrc={ImageAssets.Icons.photo_tool_black}
          text="Photo"
          textHoverColor={Colors.primary}
          spacerWidth={8}
        />
        <ButtonSelect value={size} onChange={setSize} testID=":pen-size" aria-label="Size">
          {[1, 2, 3].map((each) => (
            <ButtonSelectOption
              key={each}
              value={each}
              testID={`:pen-size-${each}`}
              aria-label={`${each}`}
              style={{
                alignItems: "center",
                justifyContent: "center",
                width: 44,
                height: 44,
                border: "2px solid transparent",
                borderRadius: 100,
              }}
              activeStyle={{ borderColor: Colors.primary }}
            >
              <div
                style={{ width: each * 8, height: each * 8, borderRadius: 50, background: Colors.success }}
              />
            </ButtonSelectOption>
          ))}
        </ButtonSelect>
      </States>
      <States of="MoreOptionsMenu, ClickableTooltip">
        <MoreOptionsMenu actions={actions} />
        <MoreOptionsMenu actions={actions} iconName="MoreVert" />
        <span>
          Sign-in mode
          <ClickableTooltip
            tooltipTitle={
              <>
                How students sign in. <a href="/">Learn more</a>
              </>
            }
          />
        </span>
      </States>
      <States of="Countdown">
        <Countdown seconds={3} onZero={nothing}>
          {(remaining) => <Text>{remaining}</Text>}
        </Countdown>
      </States>
    </>
  );
}

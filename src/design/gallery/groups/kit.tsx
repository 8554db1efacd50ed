/*
 * Shows navigation bars, their buttons, error messages and a bottom sheet in the states they can
 * take. Most of it is fixed markup whose handlers do nothing; the sheet alone depends on state,
 * opened by a press and closed by its own callback.
 */
import { useState } from "react";
import { BottomSheet } from "../../kit/bottom_sheet";
import { ErrorMessage, FloatingError } from "../../kit/error_message";
import { ToolExitButton } from "../../kit/tool_exit_button";
import { GreenCheckButton } from "../../kit/green_check_button";
import { NavBar } from "../../kit/nav_bar";
import { Pressable } from "../../kit/pressable";
import { Text } from "../../kit/text";
import { Colors } from "../../theme/colors";
import { States } from "../states";

/**
 * Lets the buttons be pressed without any effect on the page.
 */
const nothing = () => {};

/**
 * The bars are built from a list of two colours, and the colour decides the rest: red brings a
 * progress of 0.4, a light exit button and white text, while white leaves progress and motif
 * undefined, so the components' own defaults apply.
 */
export default function Kit() {
  // The sheet is mounted only while this is true, so each opening starts with a new one. Its
  // outside click is what sets it back to false.
  const [isSheetOpen, setSheetOpen] = useState(false);
  return (
    <>
      <States of="NavBar, ToolExitButton, GreenCheckButton">
        {[Colors.white, Colors.red].map((color) => (
          <div key={color} style={{ width: "100%" }}>
            <NavBar color={color} progress={color === Colors.red ? 0.4 : undefined}>
              <NavBar.Left>
                <ToolExitButton
                  onPress={nothing}
                  foregroundMotif={color === Colors.red ? "light" : undefined}
                />
              </NavBar.Left>
              <NavBar.Center>
                <Text style={{ color: color === Colors.red ? Colors.white : Colors.black }}>Recording</Text>
              </NavBar.Center>
              <NavBar.Right>
                <GreenCheckButton onPress={nothing} />
              </NavBar.Right>
            </NavBar>
          </div>
        ))}
        <ToolExitButton onPress={nothing} icon="trash" />
        <ToolExitButton onPress={nothing} isDisabled />
        <GreenCheckButton onPress={nothing} isDisabled />
        <GreenCheckButton onPress={nothing} looksDisabledButPressable />
      </States>
      <States of="ErrorMessage, FloatingError">
        <ErrorMessage error="This file is too large." />
        <div style={{ position: "relative", width: 320, height: 60, background: "#bce8f1" }}>
          <FloatingError error="You're offline. Trying to reconnect." containerStyle={{ top: 10 }} />
        </div>
      </States>
      <States of="BottomSheet">
        <Pressable testID=":open-sheet" onPress={() => setSheetOpen(true)}>
          <Text>Add a caption</Text>
        </Pressable>
        {isSheetOpen && (
          <BottomSheet onOutsideClick={() => setSheetOpen(false)} aria-label="Caption">
            Saved when it closes
          </BottomSheet>
        )}
      </States>
    </>
  );
}

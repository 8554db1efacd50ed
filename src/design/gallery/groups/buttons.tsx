/*
 * Lays out buttons as a grid of looks and states. Each entry of the table becomes one row, in
 * which the same look is repeated plain, disabled, with an icon, busy, small, large and as a link.
 * Icon buttons and progress circles follow in rows written by hand. Nothing here holds state, so
 * pressing a button changes nothing on the page, and the links open in a new tab.
 */
import { Button, type ButtonProps } from "../../core/button";
import { CircularProgress } from "../../core/circular_progress";
import { CloseButton } from "../../core/close_button";
import { IconButton } from "../../core/icon_button";
import { Add } from "../../icons/add";
import { BackArrow } from "../../icons/back_arrow";
import { Delete } from "../../icons/delete";
import { More } from "../../icons/more";
import { States } from "../states";

/**
 * The words are the React key of the row, so two looks can't share them. A new look needs only an
 * entry here to get all seven states.
 */
const looks: [words: string, look: ButtonProps][] = [
  ["Sign In", { variant: "contained", color: "primary" }],
  ["Approve", { variant: "contained", color: "secondary" }],
  ["Delete", { variant: "contained", color: "error" }],
  ["Careful", { variant: "contained", color: "warning" }],
  ["Cancel", { variant: "outlined" }],
  ["Create Account", { variant: "outlined", color: "primary" }],
  ["Remove", { variant: "outlined", color: "error" }],
  ["Show me how", { color: "primary" }],
  ["Plain", {}],
];

/**
 * The row's heading fills in what a look leaves out: { color: "primary" } reads "text primary" and
 * {} reads "text default". The Button still gets the look without those words.
 */
export default function Buttons() {
  return (
    <>
      {looks.map(([words, look]) => (
        <States key={words} of={`${look.variant ?? "text"} ${look.color ?? "default"}`}>
          <Button {...look}>{words}</Button>
          <Button {...look} disabled>
            {words}
          </Button>
          <Button {...look} startIcon={<Add size={20} />}>
            {words}
          </Button>
          <Button {...look} isBusy>
            Loading...
          </Button>
          <Button {...look} size="small">
            {words}
          </Button>
          <Button {...look} size="large">
            {words}
          </Button>
          <Button {...look} href="/" target="_blank">
            A link
          </Button>
        </States>
      ))}
      <States of="IconButton, CloseButton">
        <IconButton aria-label="Go Back">
          <BackArrow />
        </IconButton>
        <IconButton aria-label="Delete" color="error">
          <Delete />
        </IconButton>
        <IconButton aria-label="Delete" color="error" disabled>
          <Delete />
        </IconButton>
        <IconButton aria-label="More Options" size="small">
          <More />
        </IconButton>
        <CloseButton aria-label="Close" />
      </States>
      <States of="CircularProgress">
        <CircularProgress aria-label="Loading" />
        <CircularProgress aria-label="Loading" size={24} />
      </States>
    </>
  );
}

/*
 * Draws the captions button of the surrounding player, with a menu when there is more than one
 * track. What is shown isn't kept here: a choice sets the modes of the element's text tracks, the
 * player reads them again when they change, and this observer redraws. Only the menu's open state
 * is local, and the parent is told of it as well as of the chosen track.
 */
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { IconButton } from "../../design/core/icon_button";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Captions } from "../../design/icons/captions";
import { createIcon, solid } from "../../design/icons/create_icon";
import { useText } from "../../strings";
import styles from "./captions_menu_button.module.css";
import { useMediaPlayer, type CaptionTrack } from "./media_player";

interface CaptionsMenuButtonProps {
  className?: string;
  onChangeCaptionMenuShown: (isShown: boolean) => void;
  /** Nothing for "off". */
  onChangeShownTextTrack: (track: CaptionTrack | undefined) => void;
}

const CaptionsShown = createIcon(
  <>
    <rect {...solid} x={2} y={4} width={20} height={16} rx={3.5} />
    <path stroke="#000000" d="M10.5 10.5a2 2 0 1 0 0 3M17 10.5a2 2 0 1 0 0 3" />
  </>,
);

const MENU_ID = "video-captions-menu";

/** Turns the only captions on and off; of several it offers the languages. */
export const CaptionsMenuButton = observer(function CaptionsMenuButton({
  className,
  onChangeCaptionMenuShown,
  onChangeShownTextTrack,
}: CaptionsMenuButtonProps) {
  const t = useText();
  const player = useMediaPlayer();
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  const { captions } = player;
  // This is -1 when nothing is showing, the same number that `show` takes for "off".
  const shown = captions.findIndex(({ isShowing }) => isShowing);
  const hasMenu = captions.length > 1;

  // Opening and closing both go through here, so that the parent's idea of the menu can't drift
  // from the local state.
  const open = (isNowOpen: boolean) => {
    setOpen(isNowOpen);
    onChangeCaptionMenuShown(isNowOpen);
  };
  // With -1 no track's position matches, so the player hides them all, and `captions[-1]` is
  // undefined, which tells the parent "off". The record passed on comes from the last render: its
  // `isShowing` still tells the state before this choice.
  const show = (index: number) => {
    player.showTextTrack(index);
    onChangeShownTextTrack(captions[index]);
    if (hasMenu) open(false);
  };
  const label = hasMenu
    ? t("creativeTools:captionsPresentMenuButton")
    : t(shown < 0 ? "creativeTools:captionsShowButton" : "creativeTools:captionsHideButton");
  // With a single track the button is a plain switch: hidden, `shown` is -1 and a press calls
  // `show(0)`; showing, `shown` is 0 and a press calls `show(-1)`. The menu attributes are left
  // out then.
  return (
    <div className={className}>
      <IconButton
        ref={button}
        aria-label={label}
        aria-haspopup={hasMenu ? "menu" : undefined}
        aria-controls={hasMenu ? MENU_ID : undefined}
        aria-expanded={hasMenu ? isOpen : undefined}
        className={styles.button}
        onClick={() => (hasMenu ? open(true) : show(shown < 0 ? 0 : -1))}
      >
        {shown < 0 ? <Captions size={24} /> : <CaptionsShown size={24} />}
      </IconButton>
      <Menu
        id={MENU_ID}
        aria-label={t("creativeTools:captionsMenuTitle")}
        open={isOpen}
        onClose={() => open(false)}
        anchorEl={button.current}
        disableBottomDrawer
      >
        <MenuItem disabled className={styles.title}>
          {t("creativeTools:captionsMenuTitle")}
        </MenuItem>
        {captions.map(({ language, label: name }, index) => (
          <MenuItem key={language} selected={index === shown} onClick={() => show(index)}>
            {name}
          </MenuItem>
        ))}
        <MenuItem selected={shown < 0} onClick={() => show(-1)}>
          {t("creativeTools:captionsHideMenuOption")}
        </MenuItem>
      </Menu>
    </div>
  );
});

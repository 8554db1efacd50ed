/*
 * Draws a panel of fonts, looks and alignments in which the current choices are marked. It keeps
 * no choice itself: each button reports its action, and the marks follow from the current look
 * that the parent passes in. Sections without entries are left out, except for the looks, which
 * the menu must supply. While a font loads, a spinner takes the place of the whole panel.
 */
import { useContext } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { CircularProgress } from "../../design/core/circular_progress";
import { Pressable, type PressableProps, type PressEvent } from "../../design/kit/pressable";
import { Image } from "../../design/layout/image";
import { getBestVariantForSize, SizeClassContext } from "../../design/layout/size_class";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { fontWeightOf } from "../styles/canvas_fonts";
import styles from "./object_context_menu.module.css";
import type { FontItem, StyleMenu } from "./style_menus";

/** How the object looks now. */
export interface CurrentLook {
  color: string;
  currentFont?: string;
  currentAlignment?: string;
  /**
   * Compared with the pattern of an option, while the shape pattern below is compared with its
   * action. The two are never checked for the same option.
   */
  currentLabelPattern?: string;
  currentSelectedShapePattern?: string;
}

interface ContextMenuStyleOptionsProps extends CurrentLook {
  options: StyleMenu;
  onSelectAction: (action: string, event: PressEvent) => void;
  isFontLoading?: boolean;
  hitSlop?: PressableProps["hitSlop"];
  style?: StyleProp;
}

const FONT_SIZES = { small: 10, medium: 12, large: 14 };

const sizes = StyleSheet.create({
  choice: {
    small: { width: 38, height: 38, fontSize: 14 },
    medium: { width: 44, height: 44, fontSize: 16 },
    large: { width: 52, height: 52, fontSize: 18 },
  },
  icon: { width: 20, height: 20 },
});

/** Font, look and alignment of a label, or the look of a shape or response frame. */
export function ContextMenuStyleOptions({
  options,
  onSelectAction,
  isFontLoading,
  hitSlop,
  style,
  ...look
}: ContextMenuStyleOptionsProps) {
  const { size } = useContext(SizeClassContext);
  // The columns are woven into one list, left and right by turns: left 0, right 0, left 1, right
  // 1. The right column therefore needs an entry for each one on the left, or font() would fail on
  // undefined; entries beyond that aren't shown.
  const { fontsLeftColumn = [], fontsRightColumn = [], alignment = [] } = options;
  // The props that fonts, looks and alignments have in common. It is spread first, and each button
  // then adds its own key, pressed state and style.
  const button = (item: { action: string; testId: `:${string}`; accessibilityLabel: string }) => ({
    testID: item.testId,
    accessibilityLabel: item.accessibilityLabel,
    hitSlop,
    onPress: (event: PressEvent) => onSelectAction(item.action, event),
    "data-label-keep-focused": "",
  });
  // The preview is set in the font it stands for, with the weight that belongs to it. The family,
  // not the action, decides whether it is marked, so without a currentFont none of the fonts is.
  const font = ({ fontFamily, preview, ...item }: FontItem) => (
    <Pressable
      {...button(item)}
      key={item.action}
      aria-pressed={fontFamily === look.currentFont}
      className={joinClasses(styles.font, fontFamily === look.currentFont && styles.selected)}
      style={{
        fontFamily,
        fontWeight: fontWeightOf(fontFamily),
        fontSize: getBestVariantForSize(FONT_SIZES, size),
      }}
    >
      {preview}
    </Pressable>
  );

  // With the buttons gone, no other choice can be made here until loading is over. The outer box
  // keeps its classes and style, so the panel stays in its place.
  if (isFontLoading) {
    return (
      <View className={joinClasses(styles.menu, styles.styles)} style={style}>
        <CircularProgress size={20} />
      </View>
    );
  }
  return (
    <View className={joinClasses(styles.menu, styles.styles)} style={style}>
      {fontsLeftColumn.length > 0 && (
        <div className={styles.fonts}>
          {fontsLeftColumn.flatMap((left, index) => [font(left), font(fontsRightColumn[index])])}
        </div>
      )}
      <View className={styles.choices}>
        {options.style.map(({ pattern, preview, ...item }) => {
          // An option with a pattern is a look for labels and also shows "Aa" as a sample. One
          // without is a look for a shape or frame, and its action doubles as the name of the
          // pattern, so the parent must pass currentSelectedShapePattern in that form.
          const isSelected = pattern
            ? pattern === look.currentLabelPattern
            : item.action === look.currentSelectedShapePattern;
          // The sample is drawn with the current font and color, but the preview comes later in
          // the style and can replace the font.
          return (
            <Pressable
              {...button(item)}
              key={item.action}
              aria-pressed={isSelected}
              className={joinClasses(styles.choice, isSelected && styles.selected)}
              style={sizes.choice}
            >
              <span
                className={styles.preset}
                style={{ fontFamily: look.currentFont, ...preview(look.color) }}
              >
                {pattern && "Aa"}
              </span>
            </Pressable>
          );
        })}
      </View>
      {alignment.length > 0 && (
        <View className={styles.choices}>
          {alignment.map(({ alignment: value, iconSrc, ...item }) => (
            <Pressable
              {...button(item)}
              key={item.action}
              aria-pressed={value === look.currentAlignment}
              className={joinClasses(styles.choice, value === look.currentAlignment && styles.selected)}
              style={sizes.choice}
            >
              <Image source={iconSrc} resizeMode="contain" style={sizes.icon} />
            </Pressable>
          ))}
        </View>
      )}
    </View>
  );
}

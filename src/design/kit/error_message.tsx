import { ErrorFilled } from "../icons/error_filled";
import { Image } from "../layout/image";
import { StyleSheet, useStyle, type StyleProp } from "../layout/style_sheet";
import { View } from "../layout/view";
import { Colors } from "../theme/colors";
import { Text } from "./text";

interface ErrorMessageProps {
  error: string;
  /** A picture instead of the red sign. */
  icon?: string;
  style?: StyleProp;
  textStyle?: StyleProp;
  iconStyle?: StyleProp;
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", justifyContent: "center", padding: 8 },
  icon: {
    small: { width: 15, height: 15 },
    medium: { width: 18, height: 18 },
    large: { width: 22, height: 22 },
  },
  text: {
    marginInline: 5,
    fontWeight: "bold",
    textAlign: "center",
    small: { fontSize: 12 },
    medium: { fontSize: 14 },
    large: { fontSize: 16 },
  },
  floating: { position: "absolute", width: "100%", alignItems: "center", justifyContent: "center" },
  pill: {
    backgroundColor: Colors.white,
    borderRadius: 100,
    boxShadow: `0 0 5px ${Colors.transparentBlack30}`,
  },
});

/** Over a canvas, a film or a recorder, in their size. Screens have the `Alert` of `core`. */
export function ErrorMessage({ error, icon, style, textStyle, iconStyle }: ErrorMessageProps) {
  const signStyle = useStyle([styles.icon, iconStyle]);
  return (
    <View accessibilityRole="alert" style={[styles.row, style]}>
      {icon ? (
        <Image source={icon} resizeMode="contain" style={[styles.icon, iconStyle]} />
      ) : (
        // A picture wouldn't come when the error is a lost line.
        <ErrorFilled color={Colors.red} style={signStyle} />
      )}
      <Text style={[styles.text, textStyle]}>{error}</Text>
    </View>
  );
}

interface FloatingErrorProps {
  error: string;
  containerStyle?: StyleProp;
  /** Of the pill. */
  contentStyle?: StyleProp;
  textStyle?: StyleProp;
}

/** An error on a white pill, over what it is about. */
export function FloatingError({ error, containerStyle, contentStyle, textStyle }: FloatingErrorProps) {
  return (
    <View style={[styles.floating, containerStyle]}>
      <View style={[styles.pill, contentStyle]}>
        <ErrorMessage error={error} textStyle={textStyle} />
      </View>
    </View>
  );
}

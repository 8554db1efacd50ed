import { Button, type ButtonProps } from "../../design/core/button";
import { Add } from "../../design/icons/add";

interface AddButtonProps extends Omit<ButtonProps, "variant" | "color" | "startIcon" | "children"> {
  /** Some begin with a "+": it is drawn like all others. */
  children: string;
}

/** Adds one more to a list. It looks the same wherever that stands. */
export function AddButton({ children, ...props }: AddButtonProps) {
  const words = children.replace(/^\+ /, "");
  return (
    <Button variant="outlined" color="primary" startIcon={<Add size={20} />} {...props}>
      <span>
        {words !== children && <span style={{ fontSize: 0, lineHeight: 0 }}>+ </span>}
        {words}
      </span>
    </Button>
  );
}

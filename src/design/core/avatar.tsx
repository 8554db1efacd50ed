import { useState, type CSSProperties, type ReactNode } from "react";
import { Account } from "../icons/account";
import { Group } from "../icons/group";
import styles from "./avatar.module.css";
import { joinClasses } from "./join_classes";
import { Tooltip } from "./tooltip";

export interface AvatarProps {
  src?: string | null;
  /** Who or what it is: shown when one points at it, and told to screen readers. */
  label?: string;
  /** For screen readers, where they need other words than `label`. */
  altText?: string;
  /** Dimmed, as is a person whom one may not see. */
  blocked?: boolean;
  canView?: boolean;
  /** At most 100 pixels wide. */
  constrainSize?: boolean;
  bordered?: boolean;
  /** Without the label that comes when one points at it. */
  imageOnly?: boolean;
  variant?: "circular" | "rounded" | "square";
  size?: number;
  className?: string;
  style?: CSSProperties;
  /** Three people stand in for its picture, and not one. */
  isGroup?: boolean;
  /** Stands in for a picture that there isn't, or that doesn't load. A person, unless one says otherwise. */
  children?: ReactNode;
}

export function Avatar({
  src,
  label,
  altText,
  blocked = false,
  canView = true,
  constrainSize = true,
  bordered = false,
  imageOnly = false,
  variant = "circular",
  size = 40,
  className,
  style,
  isGroup = false,
  children = isGroup ? <Group size="62%" /> : <Account size="62%" />,
}: AvatarProps) {
  const [failedSrc, setFailedSrc] = useState<string>();
  const hasPicture = Boolean(src) && src !== failedSrc;
  const name = altText ?? label ?? "";
  const avatar = (
    <div
      className={joinClasses(
        styles.avatar,
        styles[variant],
        bordered && styles.bordered,
        (blocked || !canView) && styles.dimmed,
        constrainSize && styles.constrained,
        className,
      )}
      style={{ width: size, height: size, ...style }}
    >
      {src && (
        // One that fails stays, unseen: it may still come with the connection.
        <img
          src={src}
          alt={name}
          title={name || undefined}
          hidden={!hasPicture}
          className={styles.image}
          onError={() => setFailedSrc(src)}
          onLoad={() => setFailedSrc(undefined)}
        />
      )}
      {!hasPicture && children}
    </div>
  );
  return label && !imageOnly ? <Tooltip title={label}>{avatar}</Tooltip> : avatar;
}

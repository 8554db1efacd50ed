import { Avatar } from "../../design/core/avatar";
import styles from "./profile_avatar.module.css";

interface ProfileAvatarProps {
  classIconUrl?: string;
  profilePhotoUrl?: string;
}

/** A person is round and a class has corners; a student of a class is both. */
export function ProfileAvatar({ classIconUrl, profilePhotoUrl }: ProfileAvatarProps) {
  if (!profilePhotoUrl && classIconUrl) return <Avatar variant="rounded" src={classIconUrl} />;
  return (
    <span className={styles.person}>
      <Avatar src={profilePhotoUrl} />
      {classIconUrl && <Avatar variant="rounded" src={classIconUrl} size={20} className={styles.class} />}
    </span>
  );
}

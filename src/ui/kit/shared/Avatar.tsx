import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { UploadAvatar } from '../../icons/marks/upload';
import { ThemedText } from '../ThemedText';
import { AvatarImage, DefaultAvatar, type AvatarImageProps } from './AvatarImage';
import { useLocalImageExists } from './useLocalImageExists';

export interface AvatarProps {
  /**
   * A URL, the name of a local file, or "empty-avatar" if the user has not chosen an avatar. A
   * missing value or a bundled image shows the app's icon.
   */
  uri?: string | number | null;
  size?: number;
  /** The name of the role or user. Its first letter is shown until the image has loaded. */
  name?: string;
}

/** The round image of a role, a user or a creator. */
export const Avatar = memo(function Avatar({ uri, size = 36, name }: AvatarProps) {
  if (uri === 'empty-avatar') return <EmptyAvatar size={size} />;
  // A bundled image is not a string, but a number on phones and an object in browsers. The only
  // bundled avatar is the default avatar, so show that.
  if (!uri || typeof uri !== 'string') return <DefaultAvatar size={size} />;
  if (uri.startsWith('http')) return <AvatarImage uri={uri} size={size} name={name} />;
  return <LocalAvatar uri={uri} size={size} name={name} />;
});

function LocalAvatar({ uri, size, name }: AvatarImageProps) {
  const exists = useLocalImageExists(uri);
  return exists === false ? (
    <DefaultAvatar size={size} />
  ) : (
    <AvatarImage uri={uri} size={size} name={name} />
  );
}

function EmptyAvatar({ size }: { size: number }) {
  const { t } = useTranslation();
  return (
    <View
      className="items-center justify-center gap-1 border-2 border-border/10 bg-cancel/15"
      style={{ width: size, height: size, borderRadius: size / 2 }}
    >
      <UploadAvatar />
      <ThemedText type="sm" className="text-center font-medium text-text/70">
        {t('上传头像')}
      </ThemedText>
    </View>
  );
}

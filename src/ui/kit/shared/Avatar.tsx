import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { UploadAvatar } from '../../icons/marks/upload';
import { ThemedText } from '../ThemedText';
import { AvatarImage, DefaultAvatar, type AvatarImageProps } from './AvatarImage';
import { useLocalImageExists } from './useLocalImageExists';

export interface AvatarProps {
  /**
   * What the app stores: a web address, the name of a file of its own, "empty-avatar" for one
   * still to be chosen, or a number or nothing for the app's icon.
   */
  uri?: string | number | null;
  size?: number;
  /** Whose initial stands there until the picture has come. */
  name?: string;
}

/** The round picture of a character, a user or a creator. */
export const Avatar = memo(function Avatar({ uri, size = 36, name }: AvatarProps) {
  if (uri === 'empty-avatar') return <AvatarToChoose size={size} />;
  // A picture of the bundle is a number on phones and an object in the browser.
  if (!uri || typeof uri !== 'string') return <DefaultAvatar size={size} />;
  if (uri.startsWith('http')) return <AvatarImage uri={uri} size={size} name={name} />;
  return <StoredAvatar uri={uri} size={size} name={name} />;
});

function StoredAvatar({ uri, size, name }: AvatarImageProps) {
  const exists = useLocalImageExists(uri);
  return exists === false ? (
    <DefaultAvatar size={size} />
  ) : (
    <AvatarImage uri={uri} size={size} name={name} />
  );
}

function AvatarToChoose({ size }: { size: number }) {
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

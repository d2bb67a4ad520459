import type { TFunction } from 'i18next';
import { atom, useAtomValue } from 'jotai';
import { unwrap } from 'jotai/utils';
import { View } from 'react-native';
import type { Contact } from '@/model';
import { files } from '@/platform/files';
import { Avatar } from '@/ui/kit/shared/Avatar';
import { UnreadBadge } from './UnreadBadge';

const SIZE = 42;

/** The first rows may be drawn before the device's own pictures are known. */
const areFilesKnownAtom = unwrap(
  atom(() => files.ready.then(() => true)),
  () => false,
);

const StoredAvatar = ({ name }: { name: string }) =>
  useAtomValue(areFilesKnownAtom) ? (
    <Avatar uri={name} size={SIZE} />
  ) : (
    <View className="rounded-full bg-cancel/20" style={{ width: SIZE, height: SIZE }} />
  );

interface ContactAvatarProps {
  contact: Contact;
  unreadCount: number;
  t: TFunction;
}

/** A role's picture with the marks of its chat. */
export function ContactAvatar({ contact, unreadCount, t }: ContactAvatarProps) {
  const { avatar, blockedByUser } = contact;
  const isStored = typeof avatar === 'string' && !!avatar && !avatar.startsWith('http');
  return (
    <View>
      {isStored ? <StoredAvatar name={avatar} /> : <Avatar uri={avatar} size={SIZE} />}
      {blockedByUser ? <View className="absolute inset-0 rounded-full bg-cancel/50" /> : null}
      {unreadCount > 0 ? <UnreadBadge count={unreadCount} t={t} /> : null}
    </View>
  );
}

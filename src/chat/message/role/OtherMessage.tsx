import { memo, useMemo } from 'react';
import { View } from 'react-native';
import type { StoredAction } from '@/model';
import { Avatar } from '@/ui/kit';
import { RowFrame } from '../frames/RowFrame';
import { useMessageContext } from '../MessageContext';
import { readRoleAction } from './readRoleAction';
import { ResMessage } from './ResMessage';

/** The kinds that the role says; the others are lines of the chat. */
const SPOKEN = new Set<StoredAction['type']>([
  'text',
  'voice_message',
  'sticker',
  'transfer',
  'red_packet',
  'gift',
]);

function RoleAvatar() {
  const { contact } = useMessageContext();
  return (
    <View className="self-start">
      <Avatar uri={contact?.avatar} size={30} />
      {contact?.blockedByUser ? (
        <View className="absolute inset-0 rounded-full bg-cancel/60" />
      ) : null}
    </View>
  );
}

/** A message that a role sent. */
export const OtherMessage = memo(function OtherMessage() {
  const { message, contact } = useMessageContext();
  const action = useMemo(() => readRoleAction(message), [message]);
  if (!action) return null;

  const bubble = <ResMessage m={action} error={message.error} name={contact?.name} />;
  return (
    <RowFrame>
      {SPOKEN.has(action.type) ? (
        <View role="group" accessibilityLabel={contact?.name} className="flex-row gap-2 pr-4">
          <RoleAvatar />
          <View className="flex-1">{bubble}</View>
        </View>
      ) : (
        bubble
      )}
    </RowFrame>
  );
});

import { useRef } from 'react';
import { Pressable, View, type GestureResponderEvent } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { Avatar } from '@/ui/kit';
import { useMessageContext } from '../MessageContext';
import { patRole } from './patRole';

/** Max time between the two presses of a double press, in milliseconds. */
const DOUBLE_PRESS_MS = 400;
const MENTION_HOLD_MS = 400;

/**
 * Screen readers and keyboards cannot double press. In browsers, the `detail` of their click events
 * is 0.
 */
const isWithoutHand = ({ nativeEvent }: GestureResponderEvent): boolean =>
  (nativeEvent as { detail?: number }).detail === 0;

function RolePicture() {
  const { contact } = useMessageContext();
  return (
    <>
      <Avatar uri={contact?.avatar} size={30} name={contact?.name} />
      {contact?.blockedByUser ? (
        <View className="absolute inset-0 rounded-full bg-cancel/60" />
      ) : null}
    </>
  );
}

/** The role's avatar. A double press nudges the role. In groups, a long press mentions the role. */
export function RoleAvatar() {
  const { t } = useTranslation();
  const { contact, groupInfo, handleSendTap, onMentionContact } = useMessageContext();
  const lastPress = useRef(-Infinity);
  const canPat = handleSendTap && contact?.id !== OFFICIAL_ASSISTANT_ID;
  const canMention = groupInfo && onMentionContact && contact?.name;
  if (!contact || !(canPat || canMention)) {
    return (
      <View className="self-start">
        <RolePicture />
      </View>
    );
  }

  const pat = () => {
    if (canPat) patRole(contact, handleSendTap);
  };
  const press = (event: GestureResponderEvent) => {
    const now = performance.now();
    const isSecond = now - lastPress.current < DOUBLE_PRESS_MS;
    lastPress.current = isSecond ? -Infinity : now;
    if (isSecond || isWithoutHand(event)) pat();
  };
  const mention = () => {
    if (canMention) onMentionContact(contact);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${t('拍一拍')} ${contact.name}`}
      accessibilityActions={[{ name: 'pat', label: t('拍一拍') }]}
      onAccessibilityAction={pat}
      // Skip avatars in the tab order, so that keyboard users reach the next message sooner.
      tabIndex={-1}
      className="select-none self-start web:[-webkit-touch-callout:none]"
      hitSlop={7}
      delayLongPress={MENTION_HOLD_MS}
      onPress={press}
      onLongPress={mention}
    >
      <RolePicture />
    </Pressable>
  );
}

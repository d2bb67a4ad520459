import { useRef } from 'react';
import { Pressable, View, type GestureResponderEvent } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { Avatar } from '@/ui/kit';
import { useMessageContext } from '../MessageContext';
import { nudgeRole } from './nudgeRole';

/** The max time between the two presses of a double press. */
const DOUBLE_PRESS_MS = 400;
const LONG_PRESS_MS = 400;

/**
 * Whether a click event in a browser comes from a keyboard or a screen reader. Such events have a
 * `detail` of 0.
 */
const isKeyboardOrScreenReaderClick = ({ nativeEvent }: GestureResponderEvent): boolean =>
  (nativeEvent as { detail?: number }).detail === 0;

/**
 * Returns a press handler that calls `onDoublePress` for the second of two quick presses. In
 * browsers, a single press with a keyboard or a screen reader is enough.
 */
function useDoublePress(onDoublePress: () => void) {
  const lastPressTime = useRef(-Infinity);
  return (event: GestureResponderEvent) => {
    const now = performance.now();
    const isDoublePress = now - lastPressTime.current < DOUBLE_PRESS_MS;
    lastPressTime.current = isDoublePress ? -Infinity : now;
    if (isDoublePress || isKeyboardOrScreenReaderClick(event)) onDoublePress();
  };
}

function RoleAvatarImage() {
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

/**
 * The avatar of the role next to its message. Two quick presses nudge the role. In groups, a long
 * press mentions the role in the composer.
 */
export function RoleAvatar() {
  const { t } = useTranslation();
  const { contact, groupInfo, handleSendTap, onMentionContact } = useMessageContext();
  const canNudge = contact && handleSendTap && contact.id !== OFFICIAL_ASSISTANT_ID;
  const nudge = () => {
    if (canNudge) nudgeRole(contact, handleSendTap);
  };
  const handlePress = useDoublePress(nudge);
  // A role that cannot be nudged cannot be mentioned either, so its avatar is not a button.
  if (!canNudge) {
    return (
      <View className="self-start">
        <RoleAvatarImage />
      </View>
    );
  }

  const mention = () => {
    if (contact.name && groupInfo) onMentionContact?.(contact);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${t('拍一拍')} ${contact.name}`}
      // With the screen readers of phones, a single press nudges the role. TalkBack (Android) sends
      // the action `activate`, and VoiceOver (iOS) calls `onAccessibilityTap`.
      accessibilityActions={[{ name: 'activate', label: t('拍一拍') }]}
      onAccessibilityAction={nudge}
      onAccessibilityTap={nudge}
      // Skip the avatars when the user presses the Tab key, so that the next message is reached
      // sooner.
      tabIndex={-1}
      className="select-none self-start web:[-webkit-touch-callout:none]"
      hitSlop={7}
      delayLongPress={LONG_PRESS_MS}
      onPress={handlePress}
      // Set this handler even if the role cannot be mentioned. Otherwise a long press would count
      // as a press.
      onLongPress={mention}
    >
      <RoleAvatarImage />
    </Pressable>
  );
}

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

/** Whether a click event in a browser comes from a screen reader. Its `detail` is then 0. */
const isScreenReaderClick = ({ nativeEvent }: GestureResponderEvent): boolean =>
  (nativeEvent as { detail?: number }).detail === 0;

/**
 * Returns props for a `Pressable` that calls `onDoublePress` after two quick presses. With a screen
 * reader, a single press is enough.
 */
function useDoublePressProps(onDoublePress: () => void, label: string) {
  const lastPressTime = useRef(-Infinity);
  return {
    onPress(event: GestureResponderEvent) {
      const now = performance.now();
      const isDoublePress = now - lastPressTime.current < DOUBLE_PRESS_MS;
      lastPressTime.current = isDoublePress ? -Infinity : now;
      if (isDoublePress || isScreenReaderClick(event)) onDoublePress();
    },
    // TalkBack (Android) sends the action `activate`, and VoiceOver (iOS) calls
    // `onAccessibilityTap`.
    accessibilityActions: [{ name: 'activate', label }],
    onAccessibilityAction: onDoublePress,
    onAccessibilityTap: onDoublePress,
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
  const doublePressProps = useDoublePressProps(nudge, t('拍一拍'));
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
      {...doublePressProps}
      accessibilityRole="button"
      accessibilityLabel={`${t('拍一拍')} ${contact.name}`}
      // Skip the avatars when the user presses the Tab key, so that the next message is reached
      // sooner.
      tabIndex={-1}
      className="select-none self-start web:[-webkit-touch-callout:none]"
      hitSlop={7}
      delayLongPress={LONG_PRESS_MS}
      // Set this handler even if the role cannot be mentioned. Otherwise a long press would count
      // as a press.
      onLongPress={mention}
    >
      <RoleAvatarImage />
    </Pressable>
  );
}

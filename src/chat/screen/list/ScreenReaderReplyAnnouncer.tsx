import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { announceToScreenReader } from '@/ui/kit/announceToScreenReader';
import { getMessageTextForScreenReaders } from '../../message/content/getMessageTextForScreenReaders';

interface ScreenReaderReplyAnnouncerProps {
  /** The chat's newest message. */
  message?: LocalMessage;
  contact?: Contact;
}

/** Makes screen readers announce new messages of the role, even if their focus is elsewhere. */
export function ScreenReaderReplyAnnouncer({ message, contact }: ScreenReaderReplyAnnouncerProps) {
  const text =
    message?.role === 'assistant' ? getMessageTextForScreenReaders(message, contact) : '';
  // iOS has no live regions, so announce the message explicitly.
  useEffect(() => {
    if (text) announceToScreenReader(text);
  }, [text]);
  return (
    <Text aria-live="polite" style={styles.unseen}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  unseen: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0 },
});

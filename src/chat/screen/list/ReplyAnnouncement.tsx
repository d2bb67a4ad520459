import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { announceToScreenReader } from '@/ui/kit/announceToScreenReader';
import { summarizeMessage } from '../../message/content/summarizeMessage';

interface ReplyAnnouncementProps {
  /** The chat's newest message. */
  message?: LocalMessage;
  contact?: Contact;
}

/** Has screen readers announce what the role has just written, wherever their focus is. */
export function ReplyAnnouncement({ message, contact }: ReplyAnnouncementProps) {
  const text = message?.role === 'assistant' ? summarizeMessage(message, contact) : '';
  // iOS does not support live regions.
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

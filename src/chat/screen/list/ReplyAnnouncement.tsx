import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { announce } from '@/ui/kit/announce';
import { summarizeMessage } from '../../message/content/summarizeMessage';

interface ReplyAnnouncementProps {
  /** The newest message of the chat. */
  message?: LocalMessage;
  contact?: Contact;
}

/** Screen readers say what the role has just written, wherever their reader is. */
export function ReplyAnnouncement({ message, contact }: ReplyAnnouncementProps) {
  const text = message?.role === 'assistant' ? summarizeMessage(message, contact) : '';
  // iPhones read no live regions.
  useEffect(() => {
    if (text) announce(text);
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

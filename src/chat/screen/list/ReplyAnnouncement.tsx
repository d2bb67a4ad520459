import { StyleSheet, Text } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { summarizeMessage } from '../../message/content/summarizeMessage';

interface ReplyAnnouncementProps {
  /** The newest message of the chat. */
  message?: LocalMessage;
  contact?: Contact;
}

/** Screen readers say what the role has just written, wherever their reader is. */
export const ReplyAnnouncement = ({ message, contact }: ReplyAnnouncementProps) => (
  <Text aria-live="polite" style={styles.unseen}>
    {message?.role === 'assistant' ? summarizeMessage(message, contact) : ''}
  </Text>
);

const styles = StyleSheet.create({
  unseen: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0 },
});

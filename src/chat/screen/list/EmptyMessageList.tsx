import { View } from 'react-native';
import type { Contact } from '@/model';
import { ErrorState } from '@/ui/kit';
import type { UseChatResult } from '../../session/types';
import { ChatLoadingIndicator } from './ChatLoadingIndicator';

interface EmptyListProps {
  chat: Pick<
    UseChatResult,
    'isInitialLoading' | 'isOnline' | 'loadMore' | 'loadMoreLoading' | 'loadMoreFailed'
  >;
  contact?: Contact;
}

/**
 * Replaces the list while a chat has no messages. Shows a loading indicator, an error with a retry
 * button, or nothing.
 */
export function EmptyMessageList({ chat, contact }: EmptyListProps) {
  if (chat.isInitialLoading || chat.loadMoreLoading) {
    return (
      <View className="flex-1 items-center justify-center">
        {contact ? <ChatLoadingIndicator key={contact.id} contact={contact} /> : null}
      </View>
    );
  }
  if (!chat.loadMoreFailed) return <View className="flex-1" />;
  return (
    <ErrorState isOffline={!chat.isOnline} onRetry={() => void chat.loadMore({ retry: true })} />
  );
}

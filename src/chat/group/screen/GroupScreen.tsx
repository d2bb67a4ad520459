import { router, useFocusEffect } from 'expo-router';
import { useCallback, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { groupsAtom, useAtomValue } from '@/core/state';
import type { ChatGroup } from '@/model';
import { toast } from '@/platform/toast';
import { EmptyState, ErrorState, LoadingState, Navbar } from '@/ui/kit';
import { NotFoundIllustration } from '@/ui/illustrations';
import { useGroupConversations } from '../records/useGroupConversations';

interface GroupScreenProps {
  id: string;
  children: (group: ChatGroup) => ReactNode;
}

/** Closes the screen of a group that another device has dismissed, and tells the user why. */
function useLeaveDismissedGroup(isGone: boolean): void {
  const [session] = useState(getSessionSignal);
  useFocusEffect(
    useCallback(() => {
      // At sign-out, all groups are removed from the device, and the app opens another screen
      // anyway, so do nothing.
      if (!isGone || session.aborted) return;
      toast(i18n.t('该群聊已解散'));
      router.dismissTo('/(tabs)');
    }, [isGone, session]),
  );
}

/**
 * Renders a screen of a group if the group exists. Otherwise fetches the server's list of groups
 * first.
 */
export function GroupScreen({ id, children }: GroupScreenProps) {
  const group = useAtomValue(groupsAtom).find((known) => known.id === id);
  const isAvailable = group !== undefined && !group.deleted;
  const [wasAvailable] = useState(isAvailable);
  useLeaveDismissedGroup(wasAvailable && !group);

  if (isAvailable) return children(group);
  if (!wasAvailable) return <MissingGroup />;
  // If the group was dismissed while this screen is open, keep the screen as it is until it closes.
  return group ? children(group) : null;
}

function MissingGroup() {
  const { t } = useTranslation();
  const { isFetching, isError, refetch } = useGroupConversations();
  return (
    <>
      <Navbar transparent />
      {isFetching ? (
        <LoadingState />
      ) : isError ? (
        <ErrorState onRetry={() => void refetch()} />
      ) : (
        <EmptyState
          pic={<NotFoundIllustration />}
          title={t('该群聊已解散')}
          hideDescription
          action={{ text: t('返回首页'), onPress: () => router.dismissTo('/(tabs)') }}
        />
      )}
    </>
  );
}

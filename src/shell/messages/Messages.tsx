import { router } from 'expo-router';
import { Suspense, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { contactsAtom, groupsAtom, useAtomValue } from '@/core/state';
import { EmptyState } from '@/ui/kit/shared/EmptyState';
import { NoChatsIllustration } from '@/ui/illustrations/NoChatsIllustration';
import { useIsFirstFramePainted } from '@/ui/kit/useIsFirstFramePainted';
import { AfterPaint } from '../later/AfterPaint';
import { createPreloadedComponent, usePreloadAppArea } from '../later/lazyComponents';
import { AnimatedList } from './AnimatedList';
import { ChatListPlaceholder } from './ChatListPlaceholder';
import { ChatRow, useSharedChatRowData } from './ChatRow';
import type { Chat } from './listConversations';
import { useChatMenu, type ChatMenuState } from './menu/useChatMenu';
import { usePlusButtonMenu } from './menu/usePlusButtonMenu';
import { MessagesHeader } from './MessagesHeader';
import { NetworkErrorBanner } from './NetworkErrorBanner';
import { useConversations } from './useConversations';

const ContactMenu = createPreloadedComponent('ContactMenu');
const GroupMenu = createPreloadedComponent('GroupMenu');
const MessagesTabBackgroundTasks = createPreloadedComponent('MessagesTabBackgroundTasks');
const RoleMenuModal = createPreloadedComponent('RoleMenuModal');

/**
 * The number of rows in the first render. The remaining rows follow immediately after the first
 * paint, which makes the first paint faster.
 */
const INITIAL_ROW_COUNT = 6;

/** Stretches the content of an empty list to the full height, so that it can be centred. */
const FILL_LIST_STYLE = { flexGrow: 1 };

const openDiscoverTab = () => router.navigate('/discover-role');

/** Shown instead of the list while the chats are loading, and if there are none. */
function ChatListFallback({ isLoading }: { isLoading: boolean }) {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  if (isLoading) return <ChatListPlaceholder count={contacts.length} />;
  return (
    <EmptyState
      pic={<NoChatsIllustration />}
      title={t('暂无联系人')}
      description={t('点击右上角添加新联系人')}
      action={{ text: t('添加联系人'), onPress: openDiscoverTab }}
    />
  );
}

/** The Messages tab: the list of the user's chats. */
export function Messages() {
  const groups = useAtomValue(groupsAtom);
  const { conversations, isLoading } = useConversations();
  usePreloadAppArea('group', groups.length > 0);
  const isFirstFramePainted = useIsFirstFramePainted();
  const plusMenu = usePlusButtonMenu();
  const { menu, openContactMenu, openGroupMenu, close } = useChatMenu();
  const sharedRowData = useSharedChatRowData(isFirstFramePainted);
  const renderRow = (chat: Chat) => (
    <ChatRow
      chat={chat}
      shared={sharedRowData}
      onOpenContactMenu={openContactMenu}
      onOpenGroupMenu={openGroupMenu}
    />
  );
  const visibleRows = isFirstFramePainted
    ? conversations
    : conversations.slice(0, INITIAL_ROW_COUNT);

  return (
    <View className="flex-1 bg-surface">
      <MessagesHeader
        isMenuOpen={plusMenu.isOpen}
        hasRedDot={plusMenu.hasRedDot}
        onPressAdd={plusMenu.toggle}
      />
      <AfterPaint>
        <MessagesTabBackgroundTasks />
      </AfterPaint>
      <AnimatedList
        data={visibleRows}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => renderRow(item)}
        contentContainerStyle={FILL_LIST_STYLE}
        windowSize={3}
        ListHeaderComponent={NetworkErrorBanner}
        ListEmptyComponent={<ChatListFallback isLoading={isLoading} />}
      />
      {plusMenu.isMounted ? (
        <Suspense>
          <RoleMenuModal visible={plusMenu.isOpen} onClose={plusMenu.close} />
        </Suspense>
      ) : null}
      <Suspense>
        {menu ? <SelectedChatMenu menu={menu} row={renderRow(menu)} onClose={close} /> : null}
      </Suspense>
    </View>
  );
}

interface SelectedChatMenuProps {
  menu: ChatMenuState;
  /** A copy of the chat's row, drawn above the dimmed screen. */
  row: ReactNode;
  onClose: () => void;
}

function SelectedChatMenu({ menu, ...props }: SelectedChatMenuProps) {
  return menu.kind === 'group' ? (
    <GroupMenu {...props} group={menu.group} at={menu.at} />
  ) : (
    <ContactMenu {...props} contact={menu.contact} at={menu.at} />
  );
}

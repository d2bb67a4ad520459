import { router, type Href } from 'expo-router';
import { Keyboard, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, ThemedText } from '@/ui/kit';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import type { useChatSearchTracking } from '../data/useChatSearchTracking';
import {
  ChatSearchDateIcon,
  ChatSearchGiftIcon,
  ChatSearchMembersIcon,
  ChatSearchTransferIcon,
} from '../rows/searchIcons';
import { useSearchScreenColors } from '../rows/useSearchScreenColors';

const QUICK_FILTERS = {
  date: { label: '日期', Glyph: ChatSearchDateIcon, pathname: '/chat/search/date' },
  transfer: { label: '转账', Glyph: ChatSearchTransferIcon, pathname: '/chat/search/filter' },
  gift: { label: '礼物', Glyph: ChatSearchGiftIcon, pathname: '/chat/search/filter' },
  member: { label: '群组成员', Glyph: ChatSearchMembersIcon, pathname: '/chat/search/members' },
} as const;

type QuickFilter = keyof typeof QUICK_FILTERS;

interface QuickFiltersProps {
  context: ChatSearchContext;
  trackFilterClick: ReturnType<typeof useChatSearchTracking>['trackFilterClick'];
}

/** Buttons that open a category of messages without a query, for example all messages of a day. */
export function QuickFilters({
  context: { chatId, groupId },
  trackFilterClick,
}: QuickFiltersProps) {
  const { t } = useTranslation();
  const { background, text } = useSearchScreenColors();
  const filters: QuickFilter[] = groupId ? ['member', 'date'] : ['date', 'transfer', 'gift'];

  const open = (filter: QuickFilter) => () => {
    trackFilterClick(filter);
    Keyboard.dismiss();
    const { pathname } = QUICK_FILTERS[filter];
    const params: Record<string, string> = { id: chatId };
    if (groupId) params.groupId = groupId;
    if (pathname === '/chat/search/filter') params.type = filter;
    router.push({ pathname, params } as Href);
  };

  return (
    <View className="px-4 pt-5">
      <ThemedText type="comment" className="text-text/70">
        {t('快速筛选聊天内容')}
      </ThemedText>
      <View className="mt-2.5 flex-row flex-wrap gap-2">
        {filters.map((filter) => {
          const { label, Glyph } = QUICK_FILTERS[filter];
          return (
            <Button
              key={filter}
              className={cn(
                'touch-target min-h-8 gap-1.5 overflow-visible rounded-full',
                filter === 'member' ? 'min-w-[112px] px-3' : 'min-w-[90px] px-2',
              )}
              style={{ backgroundColor: background }}
              hitSlop={{ top: 6, bottom: 6 }}
              onPress={open(filter)}
            >
              <Glyph color={text} />
              <Text numberOfLines={1} className="shrink text-[14px] leading-5 text-text">
                {t(label)}
              </Text>
            </Button>
          );
        })}
      </View>
    </View>
  );
}

import { useMemo, useRef } from 'react';
import { SectionList, Text, useWindowDimensions, View } from 'react-native';
import { cn } from '@/core/app';
import type { PickedRole } from '@/model';
import { EmptyState, Fade } from '@/ui/kit';
import { useTranslation } from '@/core/i18n/useTranslation';
import { FriendIndexBar } from './FriendIndexBar';
import { FriendRow } from './FriendRow';
import { toFriendSections, type FriendSection } from './friendSections';
import { layOutSections } from './sectionLayout';

interface FriendListProps {
  friends: readonly PickedRole[];
  selection: readonly PickedRole[];
  rowHeight: number;
  headerHeight: number;
  rowTestID: string;
  /** In a sheet it is as high as its rows, and at most half the window. */
  embedded: boolean;
  /** Behind the headers, which stay in view. */
  background: string;
  onToggle: (friend: PickedRole) => void;
}

/** From here on a header has room for large letters. */
const HIGH_HEADER = 48;

/** Over so much of its foot a list in a sheet fades out when it is longer than what is seen. */
const FADE = 28;

/** Everybody to choose from, by first letter. */
export function FriendList({
  friends,
  selection,
  rowHeight,
  headerHeight,
  rowTestID,
  embedded,
  background,
  onToggle,
}: FriendListProps) {
  const { t } = useTranslation();
  const { height: windowHeight } = useWindowDimensions();
  const list = useRef<SectionList<PickedRole, FriendSection>>(null);
  const sections = useMemo(() => toFriendSections(friends), [friends]);
  const layout = useMemo(
    () => layOutSections(sections, { header: headerHeight, row: rowHeight }),
    [sections, headerHeight, rowHeight],
  );
  const selectedIds = new Set(selection.map(({ id }) => id));
  const isHigh = headerHeight >= HIGH_HEADER;
  const mostHeight = embedded ? Math.round(windowHeight / 2) : Infinity;
  const isCut = layout.height > mostHeight;

  return (
    <View
      className={embedded ? 'w-full shrink' : 'flex-1'}
      style={embedded && { height: Math.min(layout.height, mostHeight) }}
    >
      <SectionList
        ref={list}
        sections={sections}
        extraData={selection}
        keyExtractor={({ id }) => id}
        getItemLayout={(_, index) => layout.places[index] ?? { length: 0, offset: 0, index }}
        stickySectionHeadersEnabled
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: isCut ? FADE : embedded ? 0 : 20 }}
        ListEmptyComponent={<EmptyState hideDescription title={t('暂无联系人')} />}
        renderSectionHeader={({ section: { title } }) => (
          <View
            className={isHigh ? 'justify-end pb-2' : 'justify-center'}
            style={{ height: headerHeight, backgroundColor: background }}
          >
            <Text
              role="heading"
              maxFontSizeMultiplier={1.8}
              className={cn(
                'ml-8 font-bold text-text/70',
                isHigh ? 'text-[20px] leading-6' : 'text-[16px] leading-5',
              )}
            >
              {title}
            </Text>
          </View>
        )}
        renderItem={({ item: friend, index, section: { data } }) => (
          <FriendRow
            friend={friend}
            isSelected={selectedIds.has(friend.id)}
            height={rowHeight}
            testID={rowTestID}
            isFirst={index === 0}
            isLast={index === data.length - 1}
            isMuted={embedded}
            onToggle={onToggle}
          />
        )}
      />
      {isCut ? (
        <Fade
          colors={[`${background}00`, background]}
          style={{ position: 'absolute', left: 0, right: 0, bottom: 0, height: FADE }}
        />
      ) : null}
      <FriendIndexBar
        titles={sections.map(({ title }) => title)}
        onPress={(sectionIndex) =>
          list.current?.scrollToLocation({ sectionIndex, itemIndex: 0, viewPosition: 0 })
        }
      />
    </View>
  );
}

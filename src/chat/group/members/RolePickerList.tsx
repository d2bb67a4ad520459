import { useMemo, useRef } from 'react';
import { SectionList, Text, useWindowDimensions, View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RoleSummary } from '@/model';
import { EmptyState, OverlayGradient } from '@/ui/kit';
import { rgbToHex, rgbToRgba } from '@/ui/theme';
import { RolePickerIndexBar } from './RolePickerIndexBar';
import { RolePickerRow } from './RolePickerRow';
import { groupRolesByFirstLetter, type RolePickerSection } from './friendSections';

interface RolePickerListProps {
  friends: readonly RoleSummary[];
  selection: readonly RoleSummary[];
  rowHeight: number;
  headerHeight: number;
  rowTestID: string;
  /**
   * Whether the list is in a bottom sheet. The list is then as tall as its rows, up to half the
   * window's height, and the letters above its sections are smaller.
   */
  embedded: boolean;
  /**
   * The colour of the page behind the list, as in the theme. The section headers also have this
   * colour, so that the rows that scroll behind them are not visible.
   */
  background: string;
  onToggle: (friend: RoleSummary) => void;
}

/** The height of the fade at the end of a list that is too long for its bottom sheet. In points. */
const FADE_HEIGHT = 28;

interface ListItemHeights {
  header: number;
  row: number;
}

/**
 * Returns the offset and height of each list item. The list also counts a footer after each
 * section, whose height is 0.
 */
function getItemLayouts(sections: readonly RolePickerSection[], { header, row }: ListItemHeights) {
  const itemHeights = sections.flatMap(({ data }) => [header, ...data.map(() => row), 0]);
  const itemLayouts: { length: number; offset: number; index: number }[] = [];
  let offset = 0;
  for (const [index, length] of itemHeights.entries()) {
    itemLayouts.push({ length, offset, index });
    offset += length;
  }
  return { itemLayouts, totalHeight: offset };
}

/** Lists the roles that the user can select, in sections by their first letters. */
export function RolePickerList({
  friends,
  selection,
  rowHeight,
  headerHeight,
  rowTestID,
  embedded,
  background,
  onToggle,
}: RolePickerListProps) {
  const { t } = useTranslation();
  const { height: windowHeight } = useWindowDimensions();
  const list = useRef<SectionList<RoleSummary, RolePickerSection>>(null);
  const sections = useMemo(() => groupRolesByFirstLetter(friends), [friends]);
  const { itemLayouts, totalHeight } = useMemo(
    () => getItemLayouts(sections, { header: headerHeight, row: rowHeight }),
    [sections, headerHeight, rowHeight],
  );
  const selectedIds = new Set(selection.map(({ id }) => id));
  const maxHeight = embedded ? Math.round(windowHeight / 2) : Infinity;
  const isScrollable = totalHeight > maxHeight;
  const pagePadding = embedded ? 0 : 20;
  const bottomPadding = isScrollable ? FADE_HEIGHT : pagePadding;

  return (
    <View
      className={embedded ? 'w-full shrink' : 'flex-1'}
      style={embedded && { height: Math.min(totalHeight, maxHeight) }}
    >
      <SectionList
        ref={list}
        sections={sections}
        extraData={selection}
        keyExtractor={({ id }) => id}
        getItemLayout={(_, index) => itemLayouts[index] ?? { length: 0, offset: 0, index }}
        stickySectionHeadersEnabled
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: bottomPadding }}
        ListEmptyComponent={<EmptyState hideDescription title={t('暂无联系人')} />}
        renderSectionHeader={({ section: { title } }) => (
          <View
            className={embedded ? 'justify-center' : 'justify-end pb-2'}
            style={{ height: headerHeight, backgroundColor: rgbToHex(background) }}
          >
            <Text
              role="heading"
              maxFontSizeMultiplier={1.8}
              className={cn(
                'ml-8 font-bold text-text/70',
                embedded ? 'text-[16px] leading-5' : 'text-[20px] leading-6',
              )}
            >
              {title}
            </Text>
          </View>
        )}
        renderItem={({ item: friend, index, section: { data } }) => (
          <RolePickerRow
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
      {isScrollable ? (
        <OverlayGradient
          colors={[rgbToRgba(background, 0), rgbToRgba(background, 1)]}
          style={{ position: 'absolute', left: 0, right: 0, bottom: 0, height: FADE_HEIGHT }}
        />
      ) : null}
      <RolePickerIndexBar
        titles={sections.map(({ title }) => title)}
        onPress={(sectionIndex) =>
          list.current?.scrollToLocation({ sectionIndex, itemIndex: 0, viewPosition: 0 })
        }
      />
    </View>
  );
}

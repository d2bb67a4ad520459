import { useMemo, useRef } from 'react';
import { SectionList, Text, useWindowDimensions, View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RoleSummary } from '@/model';
import { EmptyState, OverlayGradient } from '@/ui/kit';
import { rgbToHex, rgbToRgba } from '@/ui/theme';
import { RolePickerIndexBar } from './RolePickerIndexBar';
import { RolePickerRow } from './RolePickerRow';
import { groupRolesByFirstLetter, type RolePickerSection } from './rolePickerSections';

export interface RolePickerAppearance {
  /** Whether the picker fills a page, or is in a bottom sheet, where it is as tall as its rows. */
  variant: 'page' | 'sheet';
  /** The colour behind the list, as red, green and blue values, such as "255 156 190". */
  background: string;
  rowHeight: number;
  headerHeight: number;
}

interface RolePickerListProps {
  roles: readonly RoleSummary[];
  checkedRoles: readonly RoleSummary[];
  appearance: RolePickerAppearance;
  rowTestID: string;
  onToggle: (role: RoleSummary) => void;
}

const VARIANT_STYLES = {
  page: { container: 'flex-1', header: 'justify-end pb-2', letter: 'text-[20px] leading-6' },
  sheet: { container: 'w-full shrink', header: 'justify-center', letter: 'text-[16px] leading-5' },
};

/** The space below the last row of a page, in points. */
const PAGE_PADDING = 20;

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
  roles,
  checkedRoles,
  appearance,
  rowTestID,
  onToggle,
}: RolePickerListProps) {
  const { variant, background, rowHeight, headerHeight } = appearance;
  const isSheet = variant === 'sheet';
  const styles = VARIANT_STYLES[variant];
  const { t } = useTranslation();
  const { height: windowHeight } = useWindowDimensions();
  const list = useRef<SectionList<RoleSummary, RolePickerSection>>(null);
  const sections = useMemo(() => groupRolesByFirstLetter(roles), [roles]);
  const { itemLayouts, totalHeight } = useMemo(
    () => getItemLayouts(sections, { header: headerHeight, row: rowHeight }),
    [sections, headerHeight, rowHeight],
  );
  const checkedIds = new Set(checkedRoles.map(({ id }) => id));

  const maxSheetHeight = Math.round(windowHeight / 2);
  const isSheetTooLow = isSheet && totalHeight > maxSheetHeight;
  // Without roles, the text "no contacts" determines the height.
  const sheetHeight = roles.length > 0 ? Math.min(totalHeight, maxSheetHeight) : undefined;
  const sheetPadding = isSheetTooLow ? FADE_HEIGHT : 0;

  return (
    <View className={styles.container} style={isSheet && { height: sheetHeight }}>
      <SectionList
        ref={list}
        sections={sections}
        extraData={checkedRoles}
        keyExtractor={({ id }) => id}
        getItemLayout={(_, index) => itemLayouts[index] ?? { length: 0, offset: 0, index }}
        stickySectionHeadersEnabled
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: isSheet ? sheetPadding : PAGE_PADDING }}
        ListEmptyComponent={<EmptyState hideDescription title={t('暂无联系人')} />}
        renderSectionHeader={({ section: { title } }) => (
          <View
            className={styles.header}
            // The colour hides the rows that scroll behind the header.
            style={{ height: headerHeight, backgroundColor: rgbToHex(background) }}
          >
            <Text
              role="heading"
              maxFontSizeMultiplier={1.8}
              className={cn('ml-8 font-bold text-text/70', styles.letter)}
            >
              {title}
            </Text>
          </View>
        )}
        renderItem={({ item: role, index, section: { data } }) => (
          <RolePickerRow
            role={role}
            isSelected={checkedIds.has(role.id)}
            height={rowHeight}
            testID={rowTestID}
            isFirst={index === 0}
            isLast={index === data.length - 1}
            isMuted={isSheet}
            onToggle={onToggle}
          />
        )}
      />
      {isSheetTooLow ? (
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

import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { cn } from '@/core/app';
import { FIGMA_COLOR_TOKENS, rgbToHex, useTheme } from '@/ui/theme';
import { AI_FEATURE_COSTS, AI_FEATURE_COSTS_HEADER } from './aiFeatureCosts';

const RELATIVE_COLUMN_WIDTHS = [4, 3, 2.4];

interface CommunityAiInfoCellProps {
  /** The width of the column, relative to the other columns. */
  share?: number;
  /** The colour of the line on the right side. If omitted, there is no line. */
  dividerColor?: string;
  isHeader?: boolean;
  textColor: string;
  text: string;
}

const CommunityAiInfoCell = ({
  share,
  dividerColor,
  isHeader,
  textColor,
  text,
}: CommunityAiInfoCellProps) => (
  <View
    role={isHeader ? 'columnheader' : 'cell'}
    className="min-w-0 items-center justify-center px-1 py-2.5"
    style={{
      flex: share,
      borderRightWidth: dividerColor ? 1 : 0,
      borderRightColor: dividerColor,
    }}
  >
    <Text
      className={cn('text-center text-[12px] leading-4', isHeader && 'font-medium')}
      style={{ color: textColor }}
    >
      {text}
    </Text>
  </View>
);

function FeatureTable() {
  const { t } = useTranslation();
  const { colorScheme, colors } = useTheme();
  const lineColor = FIGMA_COLOR_TOKENS[colorScheme].greyUnderline;
  const rows = [AI_FEATURE_COSTS_HEADER, ...AI_FEATURE_COSTS];
  return (
    <View
      role="table"
      className="w-full overflow-hidden rounded-2xl border"
      style={{ borderColor: lineColor }}
    >
      {rows.map((row, rowIndex) => (
        <View
          key={row[0]}
          role="row"
          className="flex-row"
          style={{ borderTopWidth: rowIndex > 0 ? 1 : 0, borderTopColor: lineColor }}
        >
          {row.map((key, columnIndex) => (
            <CommunityAiInfoCell
              key={columnIndex}
              share={RELATIVE_COLUMN_WIDTHS[columnIndex]}
              dividerColor={columnIndex < 2 ? lineColor : undefined}
              isHeader={rowIndex === 0}
              textColor={rgbToHex(colors.text)}
              text={t(key)}
            />
          ))}
        </View>
      ))}
    </View>
  );
}

export function CommunityAiFeatureCosts({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <ScrollView className="shrink" contentContainerClassName="gap-3">
      <Text
        role="heading"
        className="px-8 pt-1 text-center text-[18px] font-semibold leading-6 text-text"
      >
        {t('AI 功能与消耗详情')}
      </Text>
      <Text className="text-center text-[12px] leading-[18px] text-text/70">
        {t(
          '以下生成数量仅供参考。受 AI 生成特性及服务状态影响，实际生成数量可能有所波动，请以功能页面显示为准。',
        )}
      </Text>
      <FeatureTable />
      <Pressable
        role="button"
        accessibilityLabel={t('关闭')}
        className="absolute right-0 top-0 h-11 w-11 items-end"
        onPress={onClose}
      >
        <View className="h-7 w-7 items-center justify-center rounded-full bg-text/10">
          <Svg width={12} height={12} viewBox="0 0 12 12" aria-hidden>
            <Path
              d="M2 2l8 8M10 2l-8 8"
              stroke={rgbToHex(colors.text)}
              strokeWidth={1.6}
              strokeLinecap="round"
            />
          </Svg>
        </View>
      </Pressable>
    </ScrollView>
  );
}

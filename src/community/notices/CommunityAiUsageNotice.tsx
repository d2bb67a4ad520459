import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Arrow, TickIcon } from '@/ui/icons';
import { Button, GradientButton } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

const LINK_COLOR = '#647E8B';
const { primaryA, primaryB, primary40 } = FIGMA_COLOR_TOKENS.brand;

interface CommunityAiUsageNoticeProps {
  isChecked: boolean;
  onToggle: () => void;
  onShowDetails: () => void;
  onClose: () => void;
  onConfirm: () => void;
}

const BUTTON_CLASS = 'min-h-11 min-w-0 flex-1 rounded-full px-3 py-2.5';
const LABEL_CLASS = 'text-[15px] leading-5';

/**
 * Explains that some AI features cost Pirra, the in-app currency. The user must acknowledge this
 * notice once.
 */
export function CommunityAiUsageNotice({
  isChecked,
  onToggle,
  onShowDetails,
  onClose,
  onConfirm,
}: CommunityAiUsageNoticeProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  return (
    <ScrollView className="shrink" contentContainerClassName="gap-2">
      <Text
        role="heading"
        className="pt-1 text-center text-[18px] font-semibold leading-6 text-text"
      >
        {t('社群 AI 功能说明')}
      </Text>
      <Text className="mt-1 text-center text-[14px] leading-[21px] text-text/80">
        {t(
          '社群中的部分功能会使用 AI 生成动态或留言，并消耗 Pirra。包含手动／自动刷新动态及 AI 留言等功能。',
        )}
      </Text>
      <Pressable
        role="button"
        className="min-h-11 flex-row items-center justify-center gap-1"
        onPress={onShowDetails}
      >
        <Text className="text-[13px] leading-5" style={{ color: LINK_COLOR }}>
          {t('查看 AI 功能与消耗详情')}
        </Text>
        <Arrow size={14} color={LINK_COLOR} />
      </Pressable>
      <Pressable
        role="checkbox"
        aria-checked={isChecked}
        accessibilityLabel={t('我已知晓：确认后将不再显示此提醒')}
        className="min-h-11 flex-row items-center justify-center gap-2"
        onPress={onToggle}
      >
        <View
          className={cn(
            'h-[18px] w-[18px] items-center justify-center rounded-full',
            isChecked ? 'bg-primary' : 'border',
          )}
          style={{ borderColor: FIGMA_COLOR_TOKENS[colorScheme].lineQuaternary }}
        >
          {isChecked ? <TickIcon color="#ffffff" size={12} /> : null}
        </View>
        <Text className="shrink text-[12px] leading-[18px] text-text/70">
          {t('我已知晓：确认后将不再显示此提醒')}
        </Text>
      </Pressable>
      <View className="mt-1 flex-row gap-3">
        <Button
          variant="cancel"
          text={t('取消')}
          className={cn(BUTTON_CLASS, 'w-auto')}
          textClassName={LABEL_CLASS}
          onPress={onClose}
        />
        <GradientButton
          text={t('确认并继续')}
          disabled={!isChecked}
          gradientColors={[primaryA, primaryB]}
          disabledGradientColors={[primary40, primary40]}
          className={BUTTON_CLASS}
          textClassName={LABEL_CLASS}
          onPress={onConfirm}
        />
      </View>
    </ScrollView>
  );
}

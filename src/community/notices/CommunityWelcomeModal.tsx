import { useTranslation } from 'react-i18next';
import { ScrollView, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { PINK_TEXT_CLASS } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { CommunitySparkleIcon } from '../components';
import { NoticeModal } from './NoticeModal';

const { primary } = FIGMA_COLOR_TOKENS.brand;

interface CommunityWelcomeModalProps {
  visible: boolean;
  onClose: () => void;
}

export function CommunityWelcomeModal({ visible, onClose }: CommunityWelcomeModalProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const title = t('欢迎来到社群，尽情逛逛吧！');
  return (
    <NoticeModal
      visible={visible}
      aria-label={title}
      onClose={onClose}
      className="mx-[42px] max-w-[400px]"
    >
      <ScrollView className="shrink grow-0" contentContainerClassName="gap-3">
        <Text role="heading" className="text-center text-[20px] font-semibold leading-7 text-text">
          {title}
        </Text>
        <Text
          className="text-center text-[14px] leading-[21px]"
          style={{ color: FIGMA_COLOR_TOKENS[colorScheme].lineSecondary }}
        >
          {t('小提醒：社群是独立功能，你在这里发布的动态与建立的记忆，都不会同步到聊天室哦！')}
        </Text>
        <View
          className="mt-1 flex-row gap-2 rounded-2xl p-3"
          style={{ backgroundColor: `${primary}14` }}
        >
          <View className="pt-0.5">
            <CommunitySparkleIcon color={primary} />
          </View>
          <Text className={cn('shrink text-[13px] font-medium leading-5', PINK_TEXT_CLASS)}>
            {t('第一次来到社群时，会免费为你准备一批动态，让这里一开始就热闹一点。')}
          </Text>
        </View>
      </ScrollView>
    </NoticeModal>
  );
}

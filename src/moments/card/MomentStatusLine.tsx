import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { AttentionBadge, Edit } from '@/ui/icons';
import { DANGER_TEXT_CLASS, ThemedActivityIndicator } from '@/ui/kit';
import { openFailedMomentAsDraft } from './openFailedMomentAsDraft';

const FAILURE_TEXTS: Partial<Record<Status, string>> = {
  [Status.REJECTED]: '内容暂不符合发布要求，换张图试试吧',
  [Status.FAILED]: '图片发送失败，请重试',
};

const getFailureText = ({ imageUnderstandStatus: status }: MomentItem): string | undefined =>
  status && FAILURE_TEXTS[status];

/** Shows the reason why the image of a moment could not be posted. */
export function MomentStatusLine({ moment }: { moment: MomentItem }) {
  const { t } = useTranslation();
  const failureText = getFailureText(moment);
  if (!failureText) return null;
  return (
    <View pointerEvents="none" aria-live="polite" className="mt-2 flex-row items-center gap-1.5">
      <AttentionBadge size={16} />
      <Text className={`shrink text-[13px] leading-[18px] ${DANGER_TEXT_CLASS}`}>
        {t(failureText)}
      </Text>
    </View>
  );
}

/**
 * Shows the status of a moment's image while the image is being processed, or if that has failed.
 * After a failure, a press opens the moment for editing.
 */
export function ImageStatusOverlay({ moment }: { moment: MomentItem }) {
  const { t } = useTranslation();
  if (moment.imageUnderstandStatus === Status.PENDING) {
    return (
      <View
        pointerEvents="none"
        aria-live="polite"
        className="absolute bottom-1 left-1 flex-row items-center gap-1.5 rounded-full bg-black/50 px-2.5 py-1"
      >
        <ThemedActivityIndicator size={12} color="#ffffff" />
        <Text numberOfLines={1} className="shrink text-[12px] leading-4 text-white">
          {t('发送中...')}
        </Text>
      </View>
    );
  }
  if (!getFailureText(moment)) return null;
  return (
    <Pressable
      accessibilityRole="button"
      className="absolute inset-0 flex-row items-center justify-center gap-1.5 rounded-2xl bg-black/50 active:bg-black/60"
      onPress={() => openFailedMomentAsDraft(moment)}
    >
      <Edit size={16} color="#ffffff" />
      <Text className="text-[14px] font-medium leading-5 text-white">{t('重新编辑')}</Text>
    </Pressable>
  );
}

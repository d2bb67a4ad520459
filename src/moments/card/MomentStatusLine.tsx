import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { AttentionBadge, Edit } from '@/ui/icons';
import { DANGER_TEXT, ThemedActivityIndicator } from '@/ui/kit';
import { reEditMoment } from './reEditMoment';

const FAILURES: Partial<Record<Status, string>> = {
  [Status.REJECTED]: '内容暂不符合发布要求，换张图试试吧',
  [Status.FAILED]: '图片发送失败，请重试',
};

/** Whether the picture could not be posted, so that the moment can only be written again. */
const hasFailed = ({ imageUnderstandStatus }: MomentItem): boolean =>
  !!imageUnderstandStatus && imageUnderstandStatus in FAILURES;

/** How far a moment's picture has come, as long as that is worth a word. */
export function MomentStatusLine({ moment }: { moment: MomentItem }) {
  const { t } = useTranslation();
  const { imageUnderstandStatus: status } = moment;
  const failure = status && FAILURES[status];
  if (!failure && status !== Status.PENDING) return null;
  return (
    <View pointerEvents="none" aria-live="polite" className="mt-2 flex-row items-center gap-1.5">
      {failure ? (
        <AttentionBadge size={16} />
      ) : (
        <ThemedActivityIndicator size={14} variant="muted" />
      )}
      <Text
        className={`shrink text-[13px] leading-[18px] ${failure ? DANGER_TEXT : 'text-text/70'}`}
      >
        {t(failure ?? '发送中...')}
      </Text>
    </View>
  );
}

/** Lies over a picture that failed and leads back to where the moment was written. */
export function ReEditOverlay({ moment }: { moment: MomentItem }) {
  const { t } = useTranslation();
  if (!hasFailed(moment)) return null;
  return (
    <Pressable
      accessibilityRole="button"
      className="absolute inset-0 flex-row items-center justify-center gap-1.5 rounded-2xl bg-black/50 active:bg-black/60"
      onPress={() => reEditMoment(moment)}
    >
      <Edit size={16} color="#ffffff" />
      <Text className="text-[14px] font-medium leading-5 text-white">{t('重新编辑')}</Text>
    </Pressable>
  );
}

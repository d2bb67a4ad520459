import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { AttentionBadge } from '@/ui/icons';
import { BottomSheetWrapper, GradientButton, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import type { RoleReviewSheetState } from './useRoleReview';

interface RoleReviewModalProps {
  params: RoleReviewSheetState;
  onClose: () => void;
}

/** The names of the sheets in analytics, which must not be translated. */
const REVIEWING_EVENT = { id: 'character_reviewing', title: '角色创建中' };
const REFUSED_EVENTS = {
  words: { id: 'character_rejected_by_words', title: '角色设定需调整' },
  ai: { id: 'character_rejected_by_ai', title: '角色设定需调整' },
};

/** The sheet that shows that a role is being reviewed, or which fields the user must change. */
export function RoleReviewModal({ params, onClose }: RoleReviewModalProps) {
  const { t } = useTranslation();
  const { visible, state, failReason = 'ai', failedFields } = params;
  const isReviewing = state === 'reviewing';

  useEffect(() => {
    if (!visible) return;
    if (isReviewing) sensorTrack.updateCreateRoleSessionId();
    sensorTrack.view('popup_window_view', {
      content_info: isReviewing ? REVIEWING_EVENT : REFUSED_EVENTS[failReason],
    });
  }, [visible, isReviewing, failReason]);

  if (isReviewing) {
    return (
      <BottomSheetWrapper
        show={visible}
        onClose={() => undefined}
        enablePanDownToClose={false}
        aria-label={t('角色创建中')}
        className="gap-3 px-6 pt-10"
      >
        <ThemedActivityIndicator size="large" />
        <View role="status" className="items-center gap-1 pb-8">
          <ThemedText type="lg" className="text-center font-semibold">
            {t('角色创建中')}
          </ThemedText>
          <ThemedText type="moment" className="text-center text-text/70">
            {t('稍等片刻～正在为您生成专属角色...')}
          </ThemedText>
        </View>
      </BottomSheetWrapper>
    );
  }

  const editRole = () => {
    sensorTrack.click('popup_window_click', {
      content_info: { ...REFUSED_EVENTS[failReason], content: 'manual_edit' },
    });
    onClose();
  };
  return (
    <BottomSheetWrapper
      show={visible}
      onClose={onClose}
      aria-label={t('角色设定需调整')}
      className="gap-3 px-6 pt-8"
    >
      <AttentionBadge size={56} />
      <ThemedText type="lg" role="heading" className="text-center font-semibold">
        {t('角色设定需调整')}
      </ThemedText>
      <ThemedText type="moment" className="text-center text-text/70">
        {failedFields?.length ? (
          <RefusedFieldNames fields={failedFields} />
        ) : (
          t('请修改角色设定，完善后即可开启对话。')
        )}
      </ThemedText>
      <GradientButton text={t('立即修改')} className="mt-5 w-full" onPress={editRole} />
    </BottomSheetWrapper>
  );
}

function RefusedFieldNames({ fields }: { fields: string[] }) {
  const { t } = useTranslation();
  const [openingQuote, closingQuote] = t('「」');
  return (
    <>
      {t('检测到')}
      {fields.map((field, index) => (
        <Text key={field}>
          {index > 0 ? t('、「') : openingQuote}
          <Text className="font-bold text-text">{field}</Text>
          {closingQuote}
        </Text>
      ))}
      {t('字段包含不合适的内容，请修改后重试。')}
    </>
  );
}

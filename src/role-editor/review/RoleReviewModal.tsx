import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { AttentionBadge } from '@/ui/icons';
import { BottomSheetWrapper, GradientButton, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import type { RoleReviewModalState } from './useRoleReview';

interface RoleReviewModalProps {
  params: RoleReviewModalState;
  onClose: () => void;
}

/** The names of the sheet's contents in analytics, which must not be translated. */
const ANALYTICS_INFO_BY_REVIEW_STATE = {
  reviewing: { id: 'character_reviewing', title: '角色创建中' },
  words: { id: 'character_rejected_by_words', title: '角色设定需调整' },
  ai: { id: 'character_rejected_by_ai', title: '角色设定需调整' },
};

/** The sheet that shows that a role is being reviewed, or which fields the user must change. */
export function RoleReviewModal({ params, onClose }: RoleReviewModalProps) {
  const { t } = useTranslation();
  const { visible, state, failReason = 'ai', failedFields } = params;
  const isReviewing = state === 'reviewing';
  const eventInfo = ANALYTICS_INFO_BY_REVIEW_STATE[isReviewing ? 'reviewing' : failReason];

  useEffect(() => {
    if (!visible) return;
    if (isReviewing) sensorTrack.updateCreateRoleSessionId();
    sensorTrack.view('popup_window_view', { content_info: eventInfo });
  }, [visible, isReviewing, eventInfo]);

  const editRole = () => {
    sensorTrack.click('popup_window_click', {
      content_info: { ...eventInfo, content: 'manual_edit' },
    });
    onClose();
  };

  // Use the same sheet for the progress and for a refusal, so that the sheet stays open in between.
  return (
    <BottomSheetWrapper
      show={visible}
      onClose={isReviewing ? () => undefined : onClose}
      enablePanDownToClose={!isReviewing}
      aria-label={isReviewing ? t('角色创建中') : t('角色设定需调整')}
      className={isReviewing ? 'gap-3 px-6 pt-10' : 'gap-3 px-6 pt-8'}
    >
      {isReviewing ? (
        <ReviewProgress />
      ) : (
        <RoleRejectedMessage fieldNames={failedFields} onEdit={editRole} />
      )}
    </BottomSheetWrapper>
  );
}

function ReviewProgress() {
  const { t } = useTranslation();
  return (
    <>
      <ThemedActivityIndicator size="large" />
      <View role="status" className="items-center gap-1 pb-8">
        <ThemedText type="lg" className="text-center font-semibold">
          {t('角色创建中')}
        </ThemedText>
        <ThemedText type="moment" className="text-center text-text/70">
          {t('稍等片刻～正在为您生成专属角色...')}
        </ThemedText>
      </View>
    </>
  );
}

interface RoleRejectedMessageProps {
  /** The fields that the user must change. Missing if the role as a whole is refused. */
  fieldNames?: string[];
  onEdit: () => void;
}

function RoleRejectedMessage({ fieldNames, onEdit }: RoleRejectedMessageProps) {
  const { t } = useTranslation();
  return (
    <>
      <AttentionBadge size={56} />
      <ThemedText type="lg" role="heading" className="text-center font-semibold">
        {t('角色设定需调整')}
      </ThemedText>
      <ThemedText type="moment" className="text-center text-text/70">
        {fieldNames?.length ? (
          <RejectedFieldNames names={fieldNames} />
        ) : (
          t('请修改角色设定，完善后即可开启对话。')
        )}
      </ThemedText>
      <GradientButton text={t('立即修改')} className="mt-5 w-full" onPress={onEdit} />
    </>
  );
}

/**
 * Names the refused fields in a sentence. The sentence consists of several translations, because
 * the names are bold.
 */
function RejectedFieldNames({ names }: { names: string[] }) {
  const { t } = useTranslation();
  // The translation consists of two characters: the opening and the closing quotation mark.
  const [openingQuote, closingQuote] = t('「」');
  return (
    <>
      {t('检测到')}
      {names.map((name, index) => (
        <Text key={name}>
          {index > 0 ? t('、「') : openingQuote}
          <Text className="font-bold text-text">{name}</Text>
          {closingQuote}
        </Text>
      ))}
      {t('字段包含不合适的内容，请修改后重试。')}
    </>
  );
}

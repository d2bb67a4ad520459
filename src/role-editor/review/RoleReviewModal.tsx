import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { AttentionBadge } from '@/ui/icons';
import { BottomSheetWrapper, GradientButton, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import type { RoleReviewRefusal } from './reviewRoleSettings';
import type { RoleReviewModalState } from './useRoleReview';

interface RoleReviewModalProps {
  params: RoleReviewModalState;
  onClose: () => void;
}

/** Identifies the sheet's contents in analytics. Do not translate the titles. */
const ANALYTICS_INFO = {
  reviewing: { id: 'character_reviewing', title: '角色创建中' },
  words: { id: 'character_rejected_by_words', title: '角色设定需调整' },
  ai: { id: 'character_rejected_by_ai', title: '角色设定需调整' },
};

/** The sheet that shows that a role is being reviewed, or which fields the user must change. */
export function RoleReviewModal({ params, onClose }: RoleReviewModalProps) {
  const { t } = useTranslation();
  const { visible, refusal } = params;
  const isReviewing = !refusal;
  const eventInfo = ANALYTICS_INFO[refusal?.failReason ?? 'reviewing'];

  useEffect(() => {
    if (visible) sensorTrack.view('popup_window_view', { content_info: eventInfo });
  }, [visible, eventInfo]);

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
      onClose={onClose}
      enablePanDownToClose={!isReviewing}
      aria-label={isReviewing ? t('角色创建中') : t('角色设定需调整')}
      className={isReviewing ? 'gap-3 px-6 pt-10' : 'gap-3 px-6 pt-8'}
    >
      {refusal ? <RefusalMessage refusal={refusal} onEdit={editRole} /> : <ReviewProgress />}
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

interface RefusalMessageProps {
  refusal: RoleReviewRefusal;
  onEdit: () => void;
}

function RefusalMessage({ refusal, onEdit }: RefusalMessageProps) {
  const { t } = useTranslation();
  return (
    <>
      <AttentionBadge size={56} />
      <ThemedText type="lg" role="heading" className="text-center font-semibold">
        {t('角色设定需调整')}
      </ThemedText>
      <ThemedText type="moment" className="text-center text-text/70">
        {refusal.failReason === 'words' ? (
          <RefusedFieldSentence label={refusal.failedFields[0]} />
        ) : (
          t('请修改角色设定，完善后即可开启对话。')
        )}
      </ThemedText>
      <GradientButton text={t('立即修改')} className="mt-5 w-full" onPress={onEdit} />
    </>
  );
}

/** Names the refused field in bold. */
function RefusedFieldSentence({ label }: { label: string }) {
  const { t } = useTranslation();
  // Translate the sentence with a line break instead of the label, to find the label's position.
  const sentence = t('检测到「{{field}}」字段包含不合适的内容，请修改后重试。', { field: '\n' });
  const [textBefore, textAfter] = sentence.split('\n');
  return (
    <>
      {textBefore}
      <Text className="font-bold text-text">{label}</Text>
      {textAfter}
    </>
  );
}

import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

/** Shows that the AI is already writing posts or comments. Repeated calls show a single toast. */
export const showContentGeneratingToast = () =>
  toast.error(i18n.t('社群内容正在生成，请稍后重试'), { id: 'community-generating' });

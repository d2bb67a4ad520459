import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

/** Said at the press, of what the post was before it. */
export const tellFavorited = (wasFavorited: boolean) =>
  toast.success(i18n.t(wasFavorited ? '取消收藏' : '已收藏'));

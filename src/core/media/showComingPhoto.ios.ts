import { onPhotoComing } from '@/platform/late-photo/coming.ios';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { i18n } from '../i18n';

const TOASTS = [{ id: 'coming-photo' }, { id: 'coming-photo-above', providerKey: MODAL_TOAST }];

// The photo may have been chosen in a dialog, which hides the toasts of the screen.
onPhotoComing(() => {
  TOASTS.forEach((own) => toast.loading(i18n.t('加载中...'), own));
  return () => TOASTS.forEach(({ id }) => toast.dismiss(id));
});

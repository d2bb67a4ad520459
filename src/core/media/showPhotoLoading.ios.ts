import { setPhotoDownloadIndicator } from '@/platform/late-photo/pickPhotoUnlessPreviousIsLoading.ios';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { i18n } from '../i18n';

/** The second toast is for modals, which would cover the first toast. */
const LOADING_TOASTS = [
  { id: 'coming-photo' },
  { id: 'coming-photo-above', providerKey: MODAL_TOAST_PROVIDER_KEY },
];

// Show "loading" while iOS prepares a picked photo, for example while it downloads the photo from
// iCloud.
setPhotoDownloadIndicator({
  show: () => LOADING_TOASTS.forEach((options) => toast.loading(i18n.t('加载中...'), options)),
  hide: () => LOADING_TOASTS.forEach(({ id }) => toast.dismiss(id)),
});

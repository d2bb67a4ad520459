import { showAlert } from '@/platform/alert';
import { i18n } from '../i18n';

const FACE_UPLOAD_CONSENT_TEXT =
  '本功能需要获取您的照片, 可能包含面部信息。\n\n用途说明：\n用于创建虚拟角色头像展示, 不会用于身份识别或其他用途。\n\n请确保：\n您上传的照片已获得本人授权同意。\n\n是否同意我们处理您的面部信息用于上述功能？';

/** Asks for consent to upload a photo that may show a face, as the app stores require. */
export const confirmAvatarUploadForAudit = (): Promise<boolean> =>
  new Promise((resolve) => {
    showAlert(
      i18n.t('头像上传说明'),
      i18n.t(FACE_UPLOAD_CONSENT_TEXT),
      [
        { text: i18n.t('拒绝'), style: 'cancel', onPress: () => resolve(false) },
        { text: i18n.t('同意'), onPress: () => resolve(true) },
      ],
      { cancelable: false },
    );
  });

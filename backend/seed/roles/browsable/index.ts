export { englishPublicRoleTexts } from './en';
export { indonesianPublicRoleTexts } from './id';
export { japanesePublicRoleTexts } from './ja';
export { koreanPublicRoleTexts } from './ko';
export { traditionalChinesePublicRoleTexts } from './zhTW';

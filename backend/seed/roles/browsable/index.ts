export { englishBrowsableRoleTexts } from './en';
export { indonesianBrowsableRoleTexts } from './id';
export { japaneseBrowsableRoleTexts } from './ja';
export { koreanBrowsableRoleTexts } from './ko';
export { chineseBrowsableRoleTexts } from './zhTW';

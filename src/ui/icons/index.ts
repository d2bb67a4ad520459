export { Coin } from './art/Coin';
export { Female, FemaleNonSelected } from './art/femalePortraits';
export { Male, MaleNonSelected } from './art/malePortraits';
export {
  ChatBarAddIcon,
  ChatBarSmileIcon,
  ChatBarTextIcon,
  ChatBarVoiceIcon,
} from './composer/composerBar';
export { ChatBarGiftShopIcon } from './composer/ChatBarGiftShopIcon';
export { IndexCreateGroupIcon, IndexCreateIcon } from './composer/createMenu';
export { TopicArrowIcon, TopicModalCloseIcon } from './composer/topicIcons';
export { Arrow } from './general/Arrow';
export { Edit, ProCreateIcon, WriteIcon } from './general/editing';
export { FemaleIcon, MaleIcon } from './general/gender';
export { CoinStackIcon, GiftAddIcon, GiftCartIcon } from './general/gifts';
export { Link } from './general/Link';
export { Checked, RequiredIcon, Wrong } from './general/statusMarks';
export { AddIcon, MinusIcon } from './general/stepper';
export { Switch } from './general/Switch';
export type { IconProps, SquareIconProps } from './Icon';
export { Selected, UnSelected } from './marks/choice';
export { UploadAvatar, UploadSvg } from './marks/upload';
export { Chat, ChatActive } from './tabs/Chat';
export { Find, FindActive } from './tabs/Find';
export { Me, MeActive } from './tabs/Me';
export { Person2, Person2Active } from './tabs/Person2';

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
export { PinIcon, TrashIcon } from './general/menuMarks';
export {
  MomentComment,
  MomentGlyph,
  MomentLike,
  MoreIcon,
  type MomentGlyphName,
} from './general/moments';
export { AddIcon, MinusIcon } from './general/stepper';
export { Switch } from './general/Switch';
export { Selected, UnSelected } from './marks/choice';
export { UploadAvatar, UploadSvg } from './marks/upload';
export { Chat, ChatActive } from './tabs/Chat';
export { Find, FindActive } from './tabs/Find';
export { Me, MeActive } from './tabs/Me';
export { Person2, Person2Active } from './tabs/Person2';
export { CommunityMenuIcon, Picture, VoiceCallSvg } from './chat/actionMenu';
export { ResetSvg } from './chat/ResetSvg';
export { StickerAddIcon, StickerHeartIcon, StickerStoreIcon } from './chat/stickerPicker';
export { GiftCabinetIcon } from './money/GiftCabinetIcon';
export { MidAutumnChecked, MidAutumnCoin, MidAutumnHelp } from './money/midAutumn';
export {
  ClaimedRedPacketSvg,
  ExpiredRedPacketSvg,
  IssuedRedPacketSvg,
  RedPacketModalCloseSvg,
} from './money/redPackets';
export { Copy, Minus, PlayPauseIcon, Plus } from './money/shopGlyphs';
export { TimedPirraInfoSvg, TimeLimitedSvg } from './money/timedPirra';
export { TransferBtnSvg, TransferDetailSvg, TransferSvg } from './money/transferIcons';
export { PendingSvg, ReceiveSvg, RejectSvg } from './money/transferStates';
export { RemainingCallMinutesIcon, RemainingVoicesIcon } from './money/walletIcons';
export { ChatSettingIcon, type ChatSettingIconName } from './roles/ChatSettingIcon';
export {
  CreatorRolePendingIcon,
  CreatorRolePlayIcon,
  CreatorRoleRejectedIcon,
} from './roles/creatorBadges';
export { AttentionBadge, Delete, EyeIcon, PlusIcon, TickIcon } from './roles/editorIcons';
export { BackGlass, ShareGlass } from './roles/glassIcons';
export {
  GenerateVoiceBackground,
  GroupMembersBackground,
  RoleCardBackground,
  VoiceRowBackground,
} from './roles/cardBackgrounds';
export { HelpIcon, PlayPauseDisc, Star, WandShine } from './roles/voiceIcons';
export { VoiceCardsIcon } from './voice/VoiceCardsIcon';
export { VoiceIcon } from './voice/VoiceIcon';
export { WarningIcon } from './voice/WarningIcon';

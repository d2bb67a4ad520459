export { BirthdayModal } from './BirthdayModal';
export { GenderChoice } from './GenderChoice';
export { GenderModal } from './GenderModal';
export { NameModal, UserNameMaxLength } from './NameModal';
export { StatusModal } from './StatusModal';

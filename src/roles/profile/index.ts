export { formatHeight, formatAgeHeightAndBirthday, splitIdentityTags } from './profileFacts';

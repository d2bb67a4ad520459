export { formatHeight, getProfileFacts, splitIdentityTags } from './profileFacts';

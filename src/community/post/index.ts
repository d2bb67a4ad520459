export { AuthorLink } from './AuthorLink';
export { CommunityActionRow, type CommunityActionRowProps } from './CommunityActionRow';
export { CommunityAuthorAvatar, communityAuthorNameClassName } from './CommunityAuthorAvatar';
export { CommunityPostCard, type CommunityPostCardProps } from './CommunityPostCard';
export { splitCommunityMention } from './splitCommunityMention';

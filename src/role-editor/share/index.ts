export { buildRoleShareUrl, encodeRoleShareBotId, getRoleShareHost } from './roleShareUrl';
export { isShareTargetPicked, mapShareChannel } from './shareChannel';
export { shareRole, type RoleShareTrackInfo } from './shareRole';

export { buildRoleShareUrl, encodeRoleShareBotId } from './roleShareUrl';
export { isShareTargetPicked, mapShareChannel } from './shareChannel';
export { shareRole, type RoleShareTrackInfo } from './shareRole';

export { removeMoment } from './changes';
export { CommentOptionsModal, type CommentOptionsModalProps } from './CommentOptionsModal';
export { MomentOptionsModal, type MomentOptionsModalProps } from './MomentOptionsModal';
export { useMomentSheets } from './useMomentSheets';
export { getVisibilityText, visibilityConfig } from './visibility';
export { VisibilityOptionsModal, type VisibilityOptionsModalProps } from './VisibilityOptionsModal';

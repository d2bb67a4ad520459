export { runAfterTopModal as runAfterModal } from './ModalQueue';

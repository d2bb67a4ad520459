export { runAfterTopModalCloses as runAfterModalCloses } from './ModalQueue';

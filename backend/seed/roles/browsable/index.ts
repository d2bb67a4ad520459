export { english } from './en';
export { indonesian } from './id';
export { japanese } from './ja';
export { korean } from './ko';
export { traditionalChinese } from './zhTW';

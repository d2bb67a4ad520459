import community from '../community/zh_tw.json';
import own from '../zh_tw.json';

export default { ...community, ...own };

import community from '../community/ja.json';
import own from '../ja.json';

export default { ...community, ...own };

import community from '../community/en.json';
import own from '../en.json';

export default { ...community, ...own };

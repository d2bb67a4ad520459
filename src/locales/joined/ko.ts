import community from '../community/ko.json';
import own from '../ko.json';

export default { ...community, ...own };

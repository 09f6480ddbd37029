export { default } from '../../brand/new';

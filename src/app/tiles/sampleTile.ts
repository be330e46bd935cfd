import { fromBase64 } from '../../core/base64';

/** A tile as the server sends it: a few strokes on white paper, and the paper's right edge. */
const compressed =
	'KLUv/WBAz9UFAMIGFhuwGw6SAzEHA6iotf138fBEG0wSy0YDT5XdIQV5Fmjb/L+yukcLt2vIZQKXCkZ08pi8MKu0bdsoijAMazuCIP+3/' +
	'T//xaeZMoQNqj7wCuSObCIQR0bMJgElgAFPgO3/FgMxt4NCvcwaUZnmU9Cnz6aowjHZmTXC/3Q+ok7fo9otx5h1LHnlAMibB2SfOl5120' +
	'Z1q5namN9WfwICzlDB67jCceX4mXXBJHd+5wscN9tUx64cse6YVQ==';

export const sampleTile = () => fromBase64(compressed);

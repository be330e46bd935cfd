import type { Matrix2D } from '../../src/geometry/Matrix2D';
import type { Primitive, Transform } from '../../src/protocol/vectors/primitives';

/** One among others, checked against the form of its kind. */
export const primitive = <Form extends Primitive>(form: Form): Primitive => form;

/** Drawn where a matrix takes them. */
export const primitivesThrough = (children: readonly Primitive[], matrix: Matrix2D): readonly Primitive[] => [
	primitive<Transform>({ type: 'transform', matrix: matrix.toArray(), children }),
];

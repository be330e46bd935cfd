import type { Primitive } from '../../src/protocol/vectors/primitives';

/** One among others, checked against the form of its kind. */
export const primitive = <Form extends Primitive>(form: Form): Primitive => form;

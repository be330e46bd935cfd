import type { Primitive } from '../../protocol/vectors/primitives';

export const GraphicResource = {
	/** Whether the primitive draws a picture that it names itself. */
	is(primitive: Primitive): primitive is Primitive & { checksum: number } {
		return typeof (primitive as { checksum?: unknown }).checksum === 'number';
	},
};

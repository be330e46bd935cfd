import { ClassicContext } from './ClassicContext';

/** People are in a group: they select among its members. */
export class ClassicGroupContext extends ClassicContext {
	constructor(readonly group: number) {
		super(group);
	}
}

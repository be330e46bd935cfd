/** `map.initialization`: what has to happen, in whatever order, before the view counts as initialized. */

import type { DocumentView } from '../DocumentView';

type Condition =
	'doclayerinit' | 'statusindicatorfinish' | 'StyleApply' | 'CharFontName' | 'updatepermission';

export class Initialization {
	private readonly missing = new Set<Condition>([
		'doclayerinit',
		'statusindicatorfinish',
		'StyleApply',
		'CharFontName',
		'updatepermission',
	]);

	constructor(private readonly map: DocumentView) {}

	/** Marks a condition as met. The last one shows the page. */
	meet(condition: Condition): void {
		if (!this.missing.delete(condition) || this.missing.size) return;
		this.map.fire('statusindicator', { statusType: 'initializationcomplete' });
		this.map._container.classList.add('initialized');
	}
}

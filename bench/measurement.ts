/** What a measurement is, and what it gets to work with. Each has a file of its own; `run.ts` lists them. */

import type { Browser, Page } from 'playwright-core';
import type { DocumentServer } from '../server/DocumentServer';

export interface Measurement {
	/** What the value says, for the table. */
	measured: string;
	/** The value may reach this. */
	limit: number;
	run(bench: Bench): Promise<number>;
}

export interface Bench {
	browser: Browser;
	/** Serves the built client and the samples. */
	documentServer(): Promise<DocumentServer>;
	/** A page of this size with a document of the samples, such as "long.txt". */
	openPage(document: string, width: number, height: number): Promise<Page>;
	/**
	 * Calls `measure` of a file of this folder inside the page. On a page that shows nothing yet, it has the
	 * client's sources to work with.
	 */
	runInPage<Value = number>(page: Page, file: string, argument?: unknown): Promise<Value>;
}

/** Looks for one view through a presentation, and mends what was found there. Each fix is an undo step. */

import { setImmediate } from 'node:timers/promises';
import { vyxCommandResult } from '../../../src/protocol/commands';
import {
	CLEANUP,
	type CleanupEvent,
	type CleanupOptions,
	type CleanupRequest,
	type CleanupRow,
	type CleanupTotal,
} from '../../../src/protocol/slides/cleanup';
import { argumentIn } from '../../messages/arguments';
import type { PictureFields } from '../../objects/fields';
import type { PageObject } from '../../objects/PageObject';
import type { Edit } from '../../undo/edits';
import type { Slide } from '../Slide';
import type { SlidesView } from '../SlidesView';
import { editOf } from '../wholeSlides';
import { bytesOf, hiddenPartOf, resolutionOf, smallerOf } from './pictures';

/**
 * The row goes to the client; the rest stays here for the mending. `row.slide` is an index from
 * the time of the scan, while `slide` is the slide itself and still fits after others were added
 * or removed.
 */
interface Finding {
	row: CleanupRow;
	slide: Slide;
	/** A picture that is larger than anybody sees, and what can take its place. */
	object?: PageObject;
	/**
	 * As the scan saw it. `mend` compares it with what the object has by then, to notice changes
	 * in between.
	 */
	picture?: PictureFields;
	/**
	 * Set by `measure`. Without it a picture can't be mended.
	 */
	smaller?: PictureFields;
}

/** A little sharper than asked for is no harm, nor is a narrow edge that is hidden. */
const SHARPNESS_ALLOWED = 1.1;
/**
 * A share of the area, not of one edge: 0.05 cut off at the left and at the top hide 1 - 0.95 *
 * 0.95 = 0.0975, which is still allowed.
 */
const HIDDEN_ALLOWED = 0.1;

/**
 * One for each view, so that the list outlives a single request. A view that is gone isn't kept by
 * its entry.
 */
const cleanups = new WeakMap<SlidesView, Cleanup>();

export function takeCleanupRequest(view: SlidesView, args: unknown): void {
	const cleanup = cleanups.get(view) ?? new Cleanup(view);
	cleanups.set(view, cleanup);
	cleanup.take(JSON.parse(String(argumentIn(args, 'DataJson'))));
}

class Cleanup {
	/** Of the list; 0 before the first scan. */
	private run = 0;
	private findings: Finding[] = [];
	/**
	 * Adds up over several fixes: only a scan that was asked for, or a release, sets it back.
	 */
	private savedBytes = 0;
	/**
	 * Kept between requests, because the scans after a fix or an undo bring none of their own.
	 */
	private options: CleanupOptions = { resolution: 150, quality: 80, forPublication: false };
	/**
	 * Also the way to stop: a running scan looks at it after each wait.
	 */
	private isMeasuring = false;
	/** The steps of the history in which something was mended. */
	private readonly fixes = new WeakSet<Edit>();

	constructor(private readonly view: SlidesView) {
		view.history.afterMove = (step) => {
			if (this.run && this.fixes.has(step)) void this.scan('undo');
		};
	}

	/**
	 * A request without a `run` counts as being about the present list. The ids of rows start
	 * again with each scan, so one that names an older list is refused, lest it mend something
	 * else.
	 */
	take({ request, action, options, run = this.run, row: id }: CleanupRequest): void {
		const reason = this.view.isReadOnly ? 'readOnly' : run === this.run ? undefined : 'stale';
		this.tell({ event: 'reply', request, ok: !reason, reason });
		if (reason) return;
		const finding = this.findings.find(({ row }) => row.id === id);
		if (action === 'list') this.tellList('request');
		else if (action === 'scan') {
			this.options = options ?? this.options;
			this.savedBytes = 0;
			void this.scan('scan');
		} else if (action === 'fix') this.fix(request, finding ? [finding] : []);
		else if (action === 'fixAll') this.fix(request, this.findings);
		else if (action === 'goTo' && finding) this.view.show(finding.slide);
		else if (action === 'stop') {
			// The loop in `scan` gives up without a word before its next picture, so the end is
			// told here.
			this.isMeasuring = false;
			this.tell({ event: 'finished', run: this.run, total: this.total });
		} else if (action === 'release') {
			// With 0, an undo starts no scan any more, and a running one finds that its number has
			// changed.
			this.run = this.savedBytes = 0;
			this.findings = [];
		}
	}

	// --- Looking

	/** What is found shows at once; how much smaller pictures would be takes a while. */
	private async scan(reason: string): Promise<void> {
		// Makes older lists stale and ends a scan that is still measuring. Up to the first `await`
		// all happens within the call, so the list is out before the caller goes on.
		const run = ++this.run;
		this.findings = this.view.document.slides.flatMap((slide, index) => this.look(slide, index));
		for (const [i, { row }] of this.findings.entries()) row.id = i + 1;
		const pictures = this.findings.filter(({ picture }) => picture);
		this.isMeasuring = pictures.length > 0;
		this.tellList(reason);
		for (const [done, finding] of pictures.entries()) {
			// Lets other work have its turn between pictures. A stop or a newer scan may come in
			// then, hence the check behind it.
			await setImmediate();
			if (run !== this.run || !this.isMeasuring) return;
			await this.measure(finding);
			this.tell({ event: 'progress', run, phase: 'measuring', done: done + 1, total: pictures.length });
		}
		// Again, for what came during the last measurement. Without pictures it ends here too: the
		// list was told as idle, and nothing more follows.
		if (run !== this.run || !this.isMeasuring) return;
		this.isMeasuring = false;
		// Those of which no smaller version came out. They are taken from the present list, not
		// the one from the beginning, because a fix may have removed rows meanwhile.
		const dropped = pictures.filter(({ smaller }) => !smaller).map(({ row }) => row.id);
		this.findings = this.findings.filter(({ row }) => !dropped.includes(row.id));
		const rows = pictures.map(({ row: { id, saving } }) => ({ id, saving }));
		this.tell({ event: 'measured', run, rows, dropped, total: this.total });
		this.tell({ event: 'finished', run, total: this.total });
	}

	private look(slide: Slide, index: number): Finding[] {
		const { resolution, forPublication } = this.options;
		// The id stays 0 until `scan` has numbered the findings of all slides.
		const found = (category: CleanupRow['category'], fields: Partial<CleanupRow> = {}): Finding => {
			const known = { id: 0, category, slide: index, imageNumber: 0, currentBytes: 0, saving: 0 };
			return { slide, row: { ...known, canFix: true, canGoTo: true, ...fields } };
		};
		const pictures = slide.objects.objects.filter(({ fields }) => fields.picture);
		// A resolution of 0 leaves pictures out altogether. With 150, one is found above 165 dots
		// per inch, or at any resolution when too much of it is cropped.
		const findings = pictures.flatMap((object, i) => {
			const { picture } = object.fields;
			const dpi = resolutionOf(object);
			if (!picture || !dpi || !resolution) return [];
			const hidden = hiddenPartOf(picture);
			const isCropped = hidden > HIDDEN_ALLOWED;
			if (!isCropped && dpi <= resolution * SHARPNESS_ALLOWED) return [];
			const finding = found(isCropped ? 'croppedImage' : 'image', {
				imageNumber: pictures.length > 1 ? i + 1 : 0,
				currentBytes: bytesOf(picture.file),
				dpi,
				hiddenPercent: Math.round(hidden * 100),
			});
			return [{ ...finding, object, picture }];
		});
		if (slide.isHidden) findings.push(found('hiddenSlide') as (typeof findings)[number]);
		return forPublication && hasNotes(slide) ? [...findings, found('notes')] : findings;
	}

	/**
	 * Never enlarges: 900 dots per inch become 150 with a scale of 1/6, but a cropped picture of
	 * 100 keeps its scale of 1 and only loses what is hidden. The row is changed in place, so the
	 * total follows.
	 */
	private async measure(finding: Finding): Promise<void> {
		const { row, picture } = finding;
		const scale = Math.min(1, this.options.resolution / row.dpi!);
		finding.smaller = await smallerOf(picture!, scale, this.options.quality);
		if (finding.smaller) row.saving = row.currentBytes - bytesOf(finding.smaller.file);
	}

	// --- Mending

	private fix(request: number, findings: readonly Finding[]): void {
		const { run, view } = this;
		// One edit for all findings, so a single undo brings everything back.
		const edit = editOf(view);
		this.fixes.add(edit);
		const fixed = findings.filter((finding) => this.mend(edit, finding));
		for (const { row } of fixed) this.savedBytes += row.saving;
		// Before the total is told, else a saving would count as estimated and as saved.
		this.findings = this.findings.filter((finding) => !fixed.includes(finding));
		const removed = fixed.map(({ row }) => row.id);
		// The numbers of the slides behind it are others now. What has changed since the scan is looked at anew.
		const rescan = fixed.length < findings.length || fixed.some(({ row }) => row.category === 'hiddenSlide');
		// Still with the old number; the list of the new scan comes after it.
		this.tell({ event: 'fixed', run, request, removed, rescan, total: this.total });
		if (rescan) void this.scan('fix');
	}

	/** False when somebody has changed what it is about, or it can't be done. */
	private mend(edit: Edit, { row, slide, object, picture, smaller }: Finding): boolean {
		const { document } = this.view;
		// Nothing is left to mend. With `fixAll` this happens to the notes of a hidden slide,
		// whose row comes after the one that removed it.
		if (!document.slides.includes(slide)) return true;
		switch (row.category) {
			case 'hiddenSlide':
				return slide.isHidden && document.remove(edit, slide);
			case 'notes': {
				const { text } = slide.notes;
				text.remove(edit, { paragraph: 0, offset: 0 }, text.end);
				return true;
			}
			default:
				// The same object is asked for, not equal contents: whoever crops or replaces the
				// picture puts another one there, and `smaller` was made from the old one.
				if (!object || !smaller || object.isGone || object.fields.picture !== picture) return false;
				// In its place: else the frame would grow back to what was cut away.
				slide.objects.change(edit, object, { picture: smaller, transform: object.fields.transform });
				return true;
		}
	}

	// --- Telling

	private tellList(reason: string): void {
		const { run, options, findings, total, isMeasuring } = this;
		const status = isMeasuring ? 'measuring' : 'idle';
		const rows = findings.map(({ row }) => row);
		this.tell({ event: 'list', run, reason, options, total, rows, status });
	}

	/**
	 * Pictures not yet measured add 0 to the estimate. The whole presentation is written to learn
	 * its size, in bytes and not in letters.
	 */
	private get total(): CleanupTotal {
		const { findings, savedBytes, view } = this;
		return {
			estimated: findings.reduce((sum, { row }) => sum + row.saving, 0),
			saved: savedBytes,
			fixable: findings.length,
			documentBytes: Buffer.byteLength(view.document.write()),
		};
	}

	/**
	 * `success` is true for refused requests as well; the refusal stands in the `ok` and `reason`
	 * of the reply.
	 */
	private tell(event: CleanupEvent): void {
		this.view.client.send(vyxCommandResult.write({ commandName: CLEANUP, success: true, result: event }));
	}
}

const hasNotes = ({ notes }: Slide) => notes.text.paragraphs.some(({ text }) => text);

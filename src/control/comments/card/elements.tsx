/** The elements of a card. What they do lies beside this file. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { createAvatar } from '../../header/avatar';
import type { Comment } from '../Comment';

export interface CardElements {
	container: HTMLElement;
	author: HTMLElement;
	date: HTMLElement;
	caption: HTMLElement;
	/** What the comment says. */
	text: HTMLElement;
	state: HTMLElement;
	menuButton: HTMLButtonElement;
	editBox: HTMLElement;
	editText: HTMLElement;
	replyBox: HTMLElement;
	replyText: HTMLElement;
}

export function makeCard(card: Comment): CardElements {
	const { id, trackchange } = card.data;
	const author = <div class="vexa-annotation-content-author" id={`annotation-content-author-${id}`} />;
	const date = <div class="vexa-annotation-date" />;
	const caption = <div class="vexa-annotation-caption" hidden={!trackchange} />;
	const text = <div class="vexa-annotation-content" id={`annotation-content-area-${id}`} tabindex={0} />;
	const state = <div class="vexa-annotation-state" />;
	const menuButton = (
		<button
			type="button"
			class="vexa-annotation-menu"
			aria-label={_('Open menu')}
			aria-haspopup="menu"
			aria-describedby={`annotation-content-author-${id} annotation-content-area-${id}`}
			onClick={() => card.openContextMenu()}
		/>
	);
	const [editBox, editText] = makeBox(_('Edit comment'), [
		[_('Cancel'), () => card.cancelEdit()],
		[_('Save'), () => card.saveEdit()],
	]);
	const [replyBox, replyText] = makeBox(_('Reply comment'), [
		[_('Cancel'), () => card.cancelEdit()],
		[_('Reply'), () => card.saveReply()],
	]);
	const container = (
		<article class="vexa-annotation" id={`comment-container-${id}`} aria-roledescription={_('comment')}>
			<div class="vexa-annotation-header">
				{makeFace(card)}
				<div class="vexa-annotation-author">
					{author}
					{date}
				</div>
				{trackchange && makeChangeButtons(card)}
				{menuButton}
			</div>
			{caption}
			{text}
			{state}
			{editBox}
			{replyBox}
		</article>
	);
	container.addEventListener('click', () => card.list.select(card));
	container.addEventListener('keydown', (event) => card.onCommentKeyDown(event));
	return {
		container,
		author,
		date,
		caption,
		text,
		state,
		menuButton: menuButton as HTMLButtonElement,
		editBox,
		editText,
		replyBox,
		replyText,
	};
}

function makeFace({ data: { author } }: Comment): HTMLElement {
	const viewId = app.map.getViewId(author);
	const info = app.map._viewInfo.get(viewId);
	const color = info ? app.QFUtil.rgbToHex(info.color) : '#43ACE8';
	return createAvatar(undefined, viewId, author, info?.userextrainfo, color);
}

function makeChangeButtons(card: Comment): HTMLElement[] {
	return (['AcceptTrackedChange', 'RejectTrackedChange'] as const).map((command) => {
		const accepts = command === 'AcceptTrackedChange';
		const name = accepts ? 'accept' : 'reject';
		return (
			<button
				type="button"
				class={`vexa-redline-${name}-button`}
				aria-label={accepts ? _('Accept change') : _('Reject change')}
				title={_VYX(`.vyx:${command}`, 'text')}
				onClick={() => card.list.settleChange(card, accepts)}
			/>
		);
	});
}

/** A press on a button leaves the focus, and with it the text, in the box. */
function makeBox(label: string, buttons: [label: string, run: () => void][]): [HTMLElement, HTMLElement] {
	const text = <div class="vexa-annotation-textarea" contenteditable="true" />;
	text.role = 'textbox';
	text.ariaMultiLine = 'true';
	text.ariaLabel = label;
	text.addEventListener('paste', app.QFUtil.onPastePlainText);
	const box = (
		<div class="vexa-annotation-edit" hidden>
			{text}
			<small>{_('Press Ctrl + Enter to post')}</small>
			<div class="annotation-btns-container">
				{buttons.map(([name, run], at) => (
					<button
						type="button"
						class={at ? 'button button-primary' : 'button'}
						onMouseDown={(event) => event.preventDefault()}
						onClick={run}
					>
						{name}
					</button>
				))}
			</div>
		</div>
	);
	return [box, text];
}

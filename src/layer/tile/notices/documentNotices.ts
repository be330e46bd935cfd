/** Notices about the place where the user works, and about what others do to the document as a whole. */

import { CSections } from '../../../canvas/CSections';
import type { CommentSection } from '../../../control/comments/CommentSection';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { Context, TooltipReport } from '../../../protocol/notices';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const documentNotices = {
	/** "context:" */
	_onContextMsg(this: CanvasTileLayer, { appId, contexts }: Context): void {
		if (!contexts.length) return;
		const old = this._map.context;
		const oldContexts = old.contexts ?? (old.context ? [old.context] : []);
		if (appId === old.appId && contexts.join(' ') === oldContexts.join(' ')) return;
		const [context] = contexts;
		this._map.context = { appId, context, contexts };
		app.events.fire('contextchange', {
			appId,
			context,
			contexts,
			oldAppId: old.appId ?? '',
			oldContext: old.context,
			oldContexts,
		});
	},

	/** "tooltip:" */
	_onTooltipMsg(this: CanvasTileLayer, report: TooltipReport): void {
		const { type, text = '' } = report;
		if (type === 'generaltooltip') {
			this._map.uiManager.showDocumentTooltip(report);
		} else if (type === 'formulausage') {
			this._map.fire('closepopup');
			this._map.fire('sendformulausagetext', { data: text });
		} else if (type === 'autofillpreviewtooltip') {
			const hasNumber = /\d/.test(JSON.stringify(report));
			if (hasNumber && this._map.isEditMode()) this._map.fire('openautofillpreviewpopup', { data: report });
		} else {
			app.console.error('unknown tooltip type');
		}
	},

	/** The comments beside the document: they come behind the first picture, and ask for what they have missed. */
	_commentSection(this: CanvasTileLayer): CommentSection | undefined {
		return app.sectionContainer.getSectionWithName<CommentSection>(CSections.CommentList.name);
	},

	_tellCommentList(this: CanvasTileLayer, change: Parameters<CommentSection['onACKComment']>[0]): void {
		this._commentSection()?.onACKComment(change);
	},

	/** "redlinerecordingforallviews:": the user who did it sees it in their own bars. */
	_onRedlineRecordingForAllViewsMsg(this: CanvasTileLayer, viewId: number): void {
		if (viewId === this._viewId) return;
		const name = this._map.getViewName(viewId);
		const text = name
			? _('%1 started recording changes for all users.').replace('%1', () => name)
			: _('Recording changes was started for all users.');
		const editing = this._map.isEditMode() ? ` ${_('Your changes are tracked now.')}` : '';
		this._map.uiManager.showSnackbar(text + editing);
	},

	/** "changepagezoom:", in per cent. Tiles are drawn for whole levels. */
	_onChangePageZoomMsg(this: CanvasTileLayer, text: string): void {
		const percent = Number(/\d+/.exec(text)?.[0]);
		if (!percent) return;
		const { activeLayout } = app.activeDocument;
		activeLayout.applyZoom(Math.round(app.activeDocument.getZoomIndex(percent)));
	},
};

import {type ReactNode, useEffect, useState} from 'react'
import {Page} from '@/component/basics/page'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {request} from '@/core/request/client'
import {type LoginInfo, UserStore} from '@/core/session/userStore'
import {SettingScreen} from '@/mine/setting'
import {type UpgradeBean, UpgradeModal} from '@/mine/upgrade'
import {ExploreModeWelcome} from '@/shell/explore/exploreModeWelcome'
import {MineScreen} from '@/shell/mine'
import type {Examples} from './frame'

const manager: LoginInfo = {
  roleCodes: 'gm',
  roleNames: '总经理',
  loginName: 'A001',
  mobile: '13800000000',
  partialCode: '80012365',
}
const cutter: LoginInfo = {roleNames: '裁床师傅', loginName: 'C017', mobile: '13900000017', partialCode: '80012365'}

type Props = {user: LoginInfo; rights?: string[]; children: ReactNode}

function SignedIn({user, rights = [], children}: Props) {
  useState(() => {
    // Every request is answered with nothing, by the address itself.
    request.setRequestConfig({baseURL: '', serverList: ['data:application/json,{"code":0,"data":{}}#']})
    useGlobalData(UserStore).setupLoginInfo(user)
    Object.assign(useGlobalData(PermissionSvc), {permissionIds: rights})
  })
  return children
}

function Upgrade(bean: UpgradeBean) {
  useEffect(() => UpgradeModal.show(bean), [bean])
  return <Page>{null}</Page>
}

function Explore() {
  useEffect(() => {
    ModalManager.show(<ExploreModeWelcome />)
  }, [])
  return <Page>{null}</Page>
}

const notes = '1. 扫码接收支持连续扫码\n2. 裁床单可按缸号分床\n3. 修复部分机型打印偏移的问题'

export const mine: Examples = {
  我的: () => (
    <SignedIn user={manager} rights={['2020-80', '2020-10']}>
      <MineScreen />
    </SignedIn>
  ),
  我的员工: () => (
    <SignedIn user={cutter}>
      <MineScreen />
    </SignedIn>
  ),
  设置: () => (
    <SignedIn user={manager}>
      <SettingScreen />
    </SignedIn>
  ),
  审核账号的设置: () => (
    <SignedIn user={{...manager, isAuthAccount: 1}}>
      <SettingScreen />
    </SignedIn>
  ),
  升级: () => <Upgrade content={notes} noticemethod={1} />,
  体验模式: Explore,
  强制升级: () => <Upgrade content="" noticemethod={2} androidupgradeurl="/big.apk" />,
}
